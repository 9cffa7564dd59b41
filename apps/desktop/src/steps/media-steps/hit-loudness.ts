import { clamp } from '@vellora/records/core/clamp.ts'
import { argv } from '../../programs/argv.ts'
import { leaveOutEditList } from '../../programs/edit-list.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { type LoudnessReading, measureLoudness, STEADY_AAC } from '../../programs/loudness.ts'
import type { ProgramRunOptions } from '../../programs/run-program.ts'
import { correctLoudness, type LoudnessTarget, needsCorrection } from '../music/loudness-pass.ts'

export const SOUND_BITS_PER_SECOND = 160_000
export const MIX_ENCODING = argv`${STEADY_AAC} -ac 1 -b:a ${SOUND_BITS_PER_SECOND / 1000}k`

const LOUDNESS_ROUNDS = 5

export type LoudnessJob = LoudnessTarget & {
  readonly ffmpeg: FfmpegPrograms
  /** The picture's length. */
  readonly seconds: number
  readonly output: string
  /** How the sound is encoded, if not as one channel. */
  readonly encoding?: readonly string[]
  /** Called with each file as it is made. */
  readonly passed?: (label: string, file: string) => unknown
}

/** Corrects a mixed video in place until it is at its loudness, five times at most. Resolves to the last reading. */
export async function hitLoudness(job: LoudnessJob, options: ProgramRunOptions): Promise<LoudnessReading> {
  const { seconds, loudness, maxTruePeak, output, encoding = MIX_ENCODING } = job
  const { ffmpeg } = job.ffmpeg
  let measured = await measureLoudness(ffmpeg, output, options)
  // The gain that the limiter has held back so far, which the next pass asks for as well.
  let shortfall = 0
  for (let round = 1; round <= LOUDNESS_ROUNDS && needsCorrection(measured, job); round++) {
    const before = measured.lufs
    const gainDb = loudness - before + clamp(shortfall, 0, Math.abs(loudness - before))
    const pass = { video: output, gainDb, maxTruePeak, filters: [paddedTo(seconds)], encoding }
    await correctLoudness(ffmpeg, pass, options)
    await job.passed?.(`loudness round ${round}`, output)
    measured = await measureLoudness(ffmpeg, output, options)
    shortfall += gainDb - (measured.lufs - before)
  }
  await leaveOutEditList(ffmpeg, output, options)
  return measured
}

/** The filter that pads a sound with silence, so that it never ends before its picture. */
export function paddedTo(seconds: number): string {
  return `apad=whole_dur=${(Math.ceil(seconds * 1000) / 1000).toFixed(3)}`
}
