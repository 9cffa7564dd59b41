/*
 * Turns raw RGBA frames into an H.264 file through one FFmpeg child, which runs from
 * `startEncoder` on. The caller writes the frames in order, waits for each write, and then calls
 * `finish` to wait for the file; `stop` kills the child instead.
 */
import type { FilmSize } from '../composition.ts'
import { startFfmpeg } from './ffmpeg-child.ts'

export type Encoding = {
  readonly ffmpeg: string
  readonly output: string
  readonly crf: string
  /** As FFmpeg reads them: "7000k". */
  readonly maxRate?: string
  readonly bufferSize?: string
}

export type FrameEncoder = {
  /** Once this resolves, the pixels may be written over. */
  readonly write: (pixels: Uint8Array) => Promise<void>
  readonly finish: () => Promise<void>
  readonly stop: () => Promise<void>
}

/**
 * The filter converts the pixels to BT.709 in limited range, while `TAGS` only labels them so; the
 * two must change together, or players show wrong colours.
 */
const TO_VIDEO = 'scale=out_color_matrix=bt709:out_range=tv,format=yuv420p'
const TAGS = '-colorspace bt709 -color_primaries bt709 -color_trc bt709 -color_range tv'.split(' ')

export function startEncoder(encoding: Encoding, size: FilmSize): FrameEncoder {
  const { stdin, ended, stop } = startFfmpeg('The encoder', encoding.ffmpeg, encoderArguments(encoding, size))
  return {
    async write(pixels) {
      const error = await new Promise(resolve => stdin.write(pixels, resolve))
      if (!error) return
      // How FFmpeg ended explains a failed write best, so this throws first; the error below is
      // left for an FFmpeg that ended with code 0.
      await ended()
      throw new Error('The encoder ended before the last frame.')
    },
    finish() {
      // The end of the input tells FFmpeg that no frame follows; without it `ended` would not
      // settle.
      stdin.end()
      return ended()
    },
    stop,
  }
}

/** Raw RGBA frames on the standard input become an H.264 video. */
export function encoderArguments(
  { output, crf, maxRate, bufferSize }: Encoding,
  { width, height, fps }: FilmSize,
): readonly string[] {
  return [
    ...['-y', '-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', `${width}x${height}`, '-r', String(fps), '-i', '-'],
    ...['-vf', TO_VIDEO, '-c:v', 'libx264', '-preset', 'veryfast', '-crf', crf, ...TAGS],
    ...(maxRate ? ['-maxrate', maxRate] : []),
    ...(bufferSize ? ['-bufsize', bufferSize] : []),
    ...['-movflags', '+faststart', output],
  ]
}
