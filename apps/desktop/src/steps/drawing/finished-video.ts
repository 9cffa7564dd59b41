import { stat } from 'node:fs/promises'
import { frameInput } from '@vellora/records/core/media-input.ts'
import { milliseconds } from '@vellora/records/core/rounding.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { argv } from '../../programs/argv.ts'
import { decodesAsPicture, probeMedia } from '../../programs/probe-media.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { seekTime } from '../../programs/seek-time.ts'
import { TO_JPEG_COLOURS } from '../../programs/video-colours.ts'

export type ExpectedVideo = {
  readonly width: number
  readonly height: number
  /** Why the sound may end early, as the failure's last words: "the music is shorter than the Reel". */
  readonly shortSound?: string
}

export class ShortSound extends PermanentStepFailure {}

const TIMEOUT_MS = 60_000
const SOUND_SHORT_BY_SECONDS = 0.2

/** Throws unless the video has a picture of the right size, and sound to its end. */
export async function checkVideo(
  ffprobe: string,
  file: string,
  { width, height, shortSound }: ExpectedVideo,
  signal: AbortSignal,
): Promise<void> {
  const { video, audio } = await probeMedia(ffprobe, file, { signal, timeoutMs: TIMEOUT_MS })
  if (!video) throw new Error('The rendered video has no picture.')
  if (video.width !== width || video.height !== height) {
    throw new PermanentStepFailure(
      sentence('The rendered video is {size}, expected {wanted}.', {
        size: `${video.width}×${video.height}`,
        wanted: `${width}×${height}`,
      }),
    )
  }
  if (!audio) throw new Error('The rendered video has no sound.')
  if (milliseconds(video.seconds - audio.seconds) > SOUND_SHORT_BY_SECONDS) {
    const why = shortSound ? sentence(': {why}', { why: asSentence(shortSound) }) : ''
    throw new ShortSound(
      sentence('The sound stops at {seconds} s but the picture runs to {end} s{why}.', {
        seconds: audio.seconds.toFixed(1),
        end: video.seconds.toFixed(1),
        why,
      }),
    )
  }
}

export async function takeCover(
  ffmpeg: string,
  video: string,
  cover: string,
  seconds: number,
  signal: AbortSignal,
): Promise<void> {
  const options = { signal, timeoutMs: TIMEOUT_MS }
  const failure = (cause?: unknown) =>
    signal.aborted
      ? stoppedError()
      : new PermanentStepFailure(
          sentence('The cover could not be taken from the video at {seconds} s.', {
            seconds: seconds.toFixed(2),
          }),
          {
            cause,
          },
        )
  const args = argv`-y -loglevel error ${frameInput(video, seekTime(seconds))} -frames:v 1 -vf ${TO_JPEG_COLOURS}
    -q:v 2 ${cover}`
  await runToEnd('Taking the cover from the video', ffmpeg, args, options).catch(cause => {
    throw failure(cause)
  })
  // Past the video's end FFmpeg writes nothing, and ends well.
  const written = await stat(cover).catch(() => undefined)
  if (!written?.size || !(await decodesAsPicture(ffmpeg, cover, options).catch(() => false))) throw failure()
}
