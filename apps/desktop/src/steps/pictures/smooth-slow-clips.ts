import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { mapInParallel } from '../../base/map-in-parallel.ts'
import { discard } from '../../files/move-and-remove.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { seekTime } from '../../programs/seek-time.ts'
import { pickSlowMotionTool } from '../../programs/vulkan-check.ts'
import { slowMotion2x } from './slow-motion.ts'
import { picturesBetween } from './slow-motion-ffmpeg.ts'

/** So many seconds of a file, played at a rate: 0.5 is half speed. */
export type SlowShot = {
  readonly file: string
  readonly from: number
  readonly seconds: number
  readonly rate: number
}

type SmoothOptions = {
  readonly folder: string
  readonly fps: number
  /** The file name of the copy of the shot at a place. */
  readonly name: (place: number) => string
  readonly signal: AbortSignal
  /** How many copies the processor makes side by side. */
  readonly atOnce: number
  readonly card?: { readonly pick: typeof pickSlowMotionTool; readonly double: typeof slowMotion2x }
}

type PlacedShot = SlowShot & { readonly place: number }

const SMOOTH_TIMEOUT_MS = 10 * 60_000
const HALF_SPEED = 0.5
const CARD = { pick: pickSlowMotionTool, double: slowMotion2x }

/** The name of each shot's smooth copy, or `undefined` where it needs none or the copy failed. Only a stop throws. */
export async function smoothSlowClips(
  ffmpeg: FfmpegPrograms,
  shots: readonly SlowShot[],
  { folder, fps, name, signal, atOnce, card = CARD }: SmoothOptions,
): Promise<readonly (string | undefined)[]> {
  const options = { signal, timeoutMs: SMOOTH_TIMEOUT_MS }
  const copies = shots.map((): string | undefined => undefined)

  function unlessStopped(error: unknown): undefined {
    if (signal.aborted) throw error
  }

  async function onTheProcessor(shot: PlacedShot) {
    const filter = `setpts=${(1 / shot.rate).toFixed(4)}*PTS,${picturesBetween(fps)},format=yuv420p`
    const args = [...stretchOf(shot), '-vf', filter, ...h264(18), join(folder, name(shot.place))]
    await runToEnd('Making a slow shot smooth', ffmpeg.ffmpeg, args, options)
    // Between fewer than two pictures FFmpeg makes none, and ends well: footage that stands still may hold no more.
    const { video } = await probeMedia(ffmpeg.ffprobe, join(folder, name(shot.place)), { signal })
    if (video) copies[shot.place] = name(shot.place)
  }

  async function onTheCard(shot: PlacedShot) {
    const cut = join(folder, `slow-${shot.place}-cut.mp4`)
    try {
      const args = [...stretchOf(shot), ...h264(16), '-pix_fmt', 'yuv420p', cut]
      await runToEnd('Taking a slow shot from the footage', ffmpeg.ffmpeg, args, options)
      await card.double({ input: cut, output: join(folder, name(shot.place)), ffmpeg, signal })
      copies[shot.place] = name(shot.place)
    } catch (error) {
      unlessStopped(error)
      await onTheProcessor(shot)
    } finally {
      await discard(cut)
    }
  }

  const slowed = shots.map((shot, place) => ({ ...shot, place })).filter(({ rate }) => rate < 1)
  const halved = slowed.filter(({ rate }) => rate === HALF_SPEED)
  const hasCard = halved.length > 0 && (await card.pick(signal).catch(unlessStopped)) === 'rife'
  const forTheCard = hasCard ? halved : []
  const others = slowed.filter(shot => !forTheCard.includes(shot))
  await Promise.all([
    // One run takes the whole card.
    mapInParallel(forTheCard, shot => onTheCard(shot).catch(unlessStopped), 1),
    mapInParallel(others, shot => onTheProcessor(shot).catch(unlessStopped), atOnce),
  ])
  return copies
}

function stretchOf({ file, from, seconds }: SlowShot): readonly string[] {
  return ['-y', '-v', 'error', '-ss', seekTime(from), '-t', seconds.toFixed(3), ...mediaInput(file), '-an']
}

function h264(crf: number): readonly string[] {
  return ['-c:v', 'libx264', '-preset', 'veryfast', '-crf', String(crf)]
}
