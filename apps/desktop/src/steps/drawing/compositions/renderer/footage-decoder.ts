import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import type { FilmSize, FootageFrame } from '../composition.ts'
import { type FfmpegChild, startFfmpeg } from './ffmpeg-child.ts'

export type FootageDecoder = {
  /** Fills `pixels` with a frame as RGBA, cut to fill the film. One call at a time. */
  readonly read: (wanted: FootageFrame, pixels: Uint8Array) => Promise<void>
  readonly stop: () => Promise<void>
}

/** One FFmpeg that decodes a file from some frame on. */
type Shot = {
  readonly file: string
  readonly child: FfmpegChild
  /** Reads the next frame, or says that the footage has ended. */
  readonly readInto: (pixels: Uint8Array) => Promise<boolean>
}

/** So short a jump forward is read through, which is quicker than a new FFmpeg. */
const READ_THROUGH_FRAMES = 8
/** Where to look for the last frame of footage that ended before a shot began. */
const TAIL_SECONDS = 2

/** Decodes one shot after another, each with an FFmpeg of its own. No frame goes to disk. */
export function createFootageDecoder(ffmpeg: string, folder: string, size: FilmSize): FootageDecoder {
  let shot: Shot | undefined
  let isStopped = false
  /** The frame that was read last, and where its pixels lie: a slow shot asks for it again. */
  let last: { readonly frame: number; readonly pixels: Uint8Array } | undefined

  async function open(file: string, seek: readonly string[]): Promise<Shot> {
    await shot?.child.stop()
    if (isStopped) throw new Error('The render has ended.')
    const child = startFfmpeg(`Decoding ${file}`, ffmpeg, decoderArguments(join(folder, file), seek, size))
    shot = { file, child, readInto: frameReader(child) }
    return shot
  }

  async function readUpTo({ readInto }: Shot, count: number, pixels: Uint8Array): Promise<number> {
    let read = 0
    while (read < count && (await readInto(pixels))) read++
    return read
  }

  async function startAt({ file, frame }: FootageFrame, pixels: Uint8Array) {
    // A little before the frame, so that a rounded time stamp does not lose it.
    const seconds = Math.max(0, (frame - 0.25) / size.fps)
    if (await (await open(file, ['-ss', seconds.toFixed(6)])).readInto(pixels)) return
    const tail = await open(file, ['-sseof', String(-TAIL_SECONDS)])
    if ((await readUpTo(tail, Number.POSITIVE_INFINITY, pixels)) === 0) {
      throw new Error(`The footage ${file} has no picture.`)
    }
  }

  return {
    async read(wanted, pixels) {
      const ahead = last && shot?.file === wanted.file ? wanted.frame - last.frame : -1
      if (!shot || !last || ahead < 0 || ahead > READ_THROUGH_FRAMES) await startAt(wanted, pixels)
      else if ((await readUpTo(shot, ahead, pixels)) === 0) pixels.set(last.pixels)
      last = { frame: wanted.frame, pixels }
    },
    async stop() {
      isStopped = true
      await shot?.child.stop()
    },
  }
}

function decoderArguments(file: string, seek: readonly string[], { width, height, fps }: FilmSize) {
  const cover = `scale=${width}:${height}:force_original_aspect_ratio=increase,format=rgba,crop=${width}:${height}`
  return [
    // Only for footage that does not say: FFmpeg would take it as BT.601, and no player does.
    ...['-colorspace', 'bt709'],
    ...[...seek, ...mediaInput(file), '-an', '-vf', `fps=${fps}:start_time=0,${cover}`],
    ...['-f', 'rawvideo', '-pix_fmt', 'rgba', '-'],
  ]
}

function frameReader({ stdout, ended }: FfmpegChild): Shot['readInto'] {
  const pieces: AsyncIterator<Buffer> = stdout[Symbol.asyncIterator]()
  let rest: Buffer = Buffer.alloc(0)
  return async pixels => {
    for (let filled = 0; filled < pixels.length; ) {
      if (rest.length === 0) {
        const next = await pieces.next()
        if (next.done) return ended().then(() => false)
        rest = next.value
      }
      const copied = rest.copy(pixels, filled)
      rest = rest.subarray(copied)
      filled += copied
    }
    return true
  }
}
