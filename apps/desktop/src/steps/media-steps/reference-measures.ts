import { mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import {
  READING_MAX_SECONDS,
  type ReadingMeasures,
  readingMeasured,
  readingPictureArguments,
  readPictureMotion,
} from '@vellora/records/checks/reference/reading-measures.ts'
import { readingZoomArguments, ZOOM_SIZE } from '@vellora/records/checks/reference/reading-zooms.ts'
import { type BeatGrid, findBeatGrid } from '@vellora/records/timings/beat-grid.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { isRefusal } from '../../programs/program-failures.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { HEARING_RATE, heardSamples } from '../music/heard-samples.ts'

const RUN_TIMEOUT_MS = 10 * 60_000
const LENGTH_SLACK_SECONDS = 0.5

export type MeasuredVideo = {
  readonly measured: ReadingMeasures
  /** The seconds of the scene cuts, as FFmpeg found them. */
  readonly cuts: readonly number[]
  readonly sound: boolean
}

export type ReadingRefusal = {
  readonly refusal: 'unreadable' | 'no_picture' | 'too_long'
  readonly sentence: string
}

type MeasureJob = {
  readonly file: string
  readonly ffmpeg: FfmpegPrograms
  readonly scratch: string
  readonly signal: AbortSignal
}

const REFUSALS = {
  unopened: {
    refusal: 'unreadable',
    sentence: 'Vellora cannot open this video. It may be damaged, or not a video.',
  },
  noPicture: { refusal: 'no_picture', sentence: 'This file has no picture, so there is no style to read.' },
  noLength: {
    refusal: 'unreadable',
    sentence: 'Vellora cannot tell how long this video is. It may be damaged.',
  },
  tooLong: {
    refusal: 'too_long',
    sentence: `This video is longer than ${READING_MAX_SECONDS / 60} minutes, the most Vellora reads.`,
  },
  noFrames: {
    refusal: 'unreadable',
    sentence: 'Vellora cannot read the pictures of this video. It may be damaged.',
  },
} as const satisfies Readonly<Record<string, ReadingRefusal>>

/** Measures a video's cuts, beat, slow motion and zooms. Throws when FFmpeg fails for another reason than the file. */
export async function measureReferenceVideo(job: MeasureJob): Promise<MeasuredVideo | ReadingRefusal> {
  const { file, ffmpeg, scratch, signal } = job
  const facts = await probeMedia(ffmpeg.ffprobe, file, { signal }).catch(error => {
    if (!isRefusal(error, signal)) throw error
  })
  if (!facts) return REFUSALS.unopened
  if (!facts.video) return REFUSALS.noPicture
  const { seconds, fps } = facts.video
  if (!(seconds > 0)) return REFUSALS.noLength
  if (seconds > READING_MAX_SECONDS + LENGTH_SLACK_SECONDS) return REFUSALS.tooLong

  await mkdir(scratch, { recursive: true })
  const { stdout } = await run(job, "Finding the video's cuts", readingPictureArguments(file))
  const { cuts, motion } = readPictureMotion(stdout.toString('utf8'))
  const beat = facts.audio && (await hearBeat(job, seconds))
  const greyFrames = join(scratch, 'zoom.gray')
  await run(job, "Measuring the video's zooms", readingZoomArguments(file, greyFrames))
  const pictures = await readFile(greyFrames)
  if (pictures.length < ZOOM_SIZE * ZOOM_SIZE) return REFUSALS.noFrames
  const measured = readingMeasured({ seconds, fps, cuts, motion, beat, pictures })
  return { measured, cuts, sound: facts.audio !== undefined }
}

async function hearBeat(
  { ffmpeg, file, scratch, signal }: MeasureJob,
  seconds: number,
): Promise<BeatGrid | undefined> {
  const samples = await heardSamples({
    ffmpeg: ffmpeg.ffmpeg,
    file,
    scratchFile: join(scratch, 'hearing.f32'),
    signal,
    what: "Hearing the video's beat",
  })
  return findBeatGrid(samples, HEARING_RATE, seconds)
}

function run({ ffmpeg, signal }: MeasureJob, what: string, args: readonly string[]) {
  return runToEnd(what, ffmpeg.ffmpeg, args, { signal, timeoutMs: RUN_TIMEOUT_MS })
}
