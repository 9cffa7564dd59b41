import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { frameRate, probeMedia } from '../../programs/probe-media.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import {
  FRAME_WORK_TIMEOUT_MS,
  RIFE_TIMEOUT_MS,
  refuseTooShort,
  type SlowMotionJob,
  type SlowMotionResult,
} from './slow-motion-job.ts'
import { countVideoFrames, frameRateOf, MP4_VIDEO_ARGS } from './video-frames.ts'

const FREE_SLOW_MOTION_NOTE = 'Making slow motion the free way'
const MINTERPOLATE_PIXELS_PER_SECOND = 2_000_000
/** Before this much is done, the estimate says more than the speed so far. */
const SPEED_KNOWN_FROM = 0.05

export async function slowMotionWithFfmpeg(job: SlowMotionJob): Promise<SlowMotionResult> {
  const { input, output, ffmpeg, signal, progress, now = Date.now } = job
  const options = { signal, timeoutMs: FRAME_WORK_TIMEOUT_MS }
  await mkdir(dirname(output), { recursive: true })
  const rate = await frameRateOf(ffmpeg.ffprobe, input, options)
  const given = await countVideoFrames(ffmpeg.ffprobe, input, options)
  refuseTooShort(given)

  const { video } = await probeMedia(ffmpeg.ffprobe, input, options)
  const frames = 2 * given
  const estimateMs = minterpolateEstimateMs(video?.width ?? 0, video?.height ?? 0, frames)
  progress?.({ etaMs: estimateMs, note: freeSlowMotionNote(estimateMs) })

  const startedAt = now()
  const slowed = ['-an', '-vf', minterpolateFilter(rate), '-frames:v', String(frames)]
  const args = ['-y', '-v', 'error', ...mediaInput(input), ...slowed, ...MP4_VIDEO_ARGS, output]
  await runToEnd(FREE_SLOW_MOTION_NOTE, ffmpeg.ffmpeg, args, {
    signal,
    timeoutMs: job.timeoutMs ?? Math.max(RIFE_TIMEOUT_MS, 4 * estimateMs),
    progress: progress && {
      seconds: frames / frameRate(rate),
      note: FREE_SLOW_MOTION_NOTE,
      report: (fill, note) =>
        progress({ fill, note, etaMs: minterpolateLeftMs(estimateMs, fill, now() - startedAt) }),
    },
  })
  return { output, frames, way: 'ffmpeg' }
}

/** The last picture is repeated as long as it takes to make exactly twice the clip's. */
export function minterpolateFilter(rate: string): string {
  return `setpts=2*PTS,${picturesBetween(rate)},tpad=stop=-1:stop_mode=clone`
}

/** FFmpeg's filter that makes new pictures by following the motion between the old ones. */
export function picturesBetween(rate: string | number): string {
  return `minterpolate=fps=${rate}:mi_mode=mci:mc_mode=aobmc:me_mode=bidir:vsbmc=1`
}

export function freeSlowMotionNote(estimateMs: number): string {
  const seconds = Math.max(1, Math.round(estimateMs / 1000))
  return `${FREE_SLOW_MOTION_NOTE}, about ${seconds < 90 ? `${seconds} s` : `${Math.ceil(seconds / 60)} min`}`
}

function minterpolateEstimateMs(width: number, height: number, frames: number): number {
  return Math.max(1000, Math.round(((width * height * frames) / MINTERPOLATE_PIXELS_PER_SECOND) * 1000))
}

function minterpolateLeftMs(estimateMs: number, fill: number, elapsedMs: number): number {
  if (fill >= 1) return 0
  const wholeMs = fill < SPEED_KNOWN_FROM || elapsedMs <= 0 ? estimateMs : elapsedMs / fill
  return Math.round(wholeMs * (1 - fill))
}
