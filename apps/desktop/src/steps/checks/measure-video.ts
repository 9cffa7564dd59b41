/*
 * Gathers the measured facts of a finished video from FFprobe and FFmpeg. `measureVideo` goes
 * through `factsOf`, which probes the file, looks for black and frozen frames and then measures
 * the loudness if there is sound, calling `starting` ahead of each part. A file that cannot be
 * read comes back as facts with `readable: false`. `volumeOver` stands apart from this and
 * measures one stretch of sound.
 */
import { stat } from 'node:fs/promises'
import {
  blackFrameArguments,
  readBlackFrames,
  readFrozenFrames,
} from '@vellora/records/checks/black-and-freeze.ts'
import type { VideoFacts } from '@vellora/records/checks/video-facts.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { measureLoudness } from '../../programs/loudness.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { orUnreadable } from '../../programs/program-failures.ts'
import { runToEnd } from '../../programs/run-to-end.ts'

const MEASURE_TIMEOUT_MS = 5 * 60_000
const SHORTEST_STRETCH_SECONDS = 0.3
const DAMAGED: VideoFacts = {
  readable: false,
  reason: 'it is not a video file that can be opened (it may be damaged or cut short).',
}

type OnPart = (part: 'facts' | 'black' | 'loudness') => void

/** What the Checks judge a finished video by. A file that FFmpeg refuses is a fact too, not a failure. */
export async function measureVideo(
  ffmpeg: FfmpegPrograms,
  file: string,
  signal: AbortSignal,
  starting?: OnPart,
): Promise<VideoFacts> {
  // `DAMAGED` fills in only when no facts came back at all. A file without a picture has its own
  // reason, given by `factsOf`.
  return (await orUnreadable(signal, () => factsOf(ffmpeg, file, signal, starting))) ?? DAMAGED
}

/** The mean volume of a stretch in dB, or `undefined` when it is too short to tell. */
export async function volumeOver(
  { ffmpeg }: FfmpegPrograms,
  video: string,
  from: number,
  to: number,
  signal: AbortSignal,
): Promise<number | undefined> {
  if (to - from < SHORTEST_STRETCH_SECONDS) return undefined
  // `-ss` and `-t` stand before the input, so only the stretch is read: from 2 to 3.5 becomes `-ss
  // 2.000 -t 1.500`. `volumedetect` prints its result in the log, which is why stderr is read
  // below, and the null output writes no file.
  const args = argv`-nostats -ss ${from.toFixed(3)} -t ${(to - from).toFixed(3)} ${mediaInput(video)} -vn -af volumedetect -f null -`
  const options = { signal, timeoutMs: MEASURE_TIMEOUT_MS }
  const { stderr } = await runToEnd('Measuring the sound of a stretch', ffmpeg, args, options)
  const mean = /mean_volume:\s*(-inf|-?[\d.]+) dB/.exec(stderr)?.[1]
  if (mean === undefined) return undefined
  // Complete silence is printed as `-inf`, which `Number` would turn into NaN.
  return mean === '-inf' ? Number.NEGATIVE_INFINITY : Number(mean)
}

async function factsOf(
  { ffmpeg, ffprobe }: FfmpegPrograms,
  file: string,
  signal: AbortSignal,
  starting?: OnPart,
): Promise<VideoFacts> {
  const options = { signal, timeoutMs: MEASURE_TIMEOUT_MS }
  starting?.('facts')
  const { video, audio } = await probeMedia(ffprobe, file, { signal })
  if (!video) return { readable: false, reason: 'it has no picture.' }

  starting?.('black')
  const { stdout } = await runToEnd('Looking for black frames', ffmpeg, blackFrameArguments(file), options)
  // One run prints both the black and the frozen stretches, so this text is read twice below.
  const printed = stdout.toString('utf8')

  if (audio) starting?.('loudness')
  const sound = audio && (await measureLoudness(ffmpeg, file, options))
  // `fps` has to follow the spread of `video`, so that the average rate replaces the other one
  // when the probe found it. Without sound the two loudness fields are left out altogether.
  return {
    readable: true,
    ...video,
    fps: video.averageFps ?? video.fps,
    bytes: (await stat(file)).size,
    ...(sound && { loudness: sound.lufs, truePeak: sound.peak }),
    black: readBlackFrames(printed, video.seconds),
    frozen: readFrozenFrames(printed, video.seconds),
  }
}
