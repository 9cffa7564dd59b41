/*
 * Lets FFmpeg shrink a video to small grey frames at a fixed rate and cuts its raw output into one
 * entry per frame.
 */
import { WATCH_FPS, WATCH_FRAME, type WatchFrame } from '@vellora/records/checks/look/watch-frame.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { argv } from '../../programs/argv.ts'
import { runToEnd } from '../../programs/run-to-end.ts'

const TIMEOUT_MS = 5 * 60_000

/** A video as the small grey frames that the Watch measures. */
export async function watchFrames(
  ffmpeg: string,
  video: string,
  signal: AbortSignal,
): Promise<readonly WatchFrame[]> {
  const { width, height } = WATCH_FRAME
  const args = argv`-v error ${mediaInput(video)} -an -vf fps=${WATCH_FPS},scale=${width}:${height}:flags=area,format=gray -f rawvideo -`
  const options = { signal, timeoutMs: TIMEOUT_MS }
  const { stdout } = await runToEnd("Taking the reel's frames to measure", ffmpeg, args, options)
  const bytes = width * height
  // Grey takes one byte a pixel, so width times height bytes are a frame, and an incomplete one at
  // the end is dropped. The entries are views into the output, not copies.
  return Array.from({ length: Math.floor(stdout.length / bytes) }, (_, index) => ({
    second: index / WATCH_FPS,
    grey: stdout.subarray(index * bytes, (index + 1) * bytes),
  }))
}
