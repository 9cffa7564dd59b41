import { findBeatGrid } from '@vellora/records/timings/beat-grid.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { HEARING_RATE, heardSamples } from '../music/heard-samples.ts'

/** The beats of a sound's first seconds, if it has a steady one. `scratch` is the start of a scratch file's path. */
export async function heardGrid(
  { ffmpeg }: FfmpegPrograms,
  file: string,
  seconds: number,
  scratch: string,
  signal: AbortSignal,
): Promise<{ readonly beats: readonly number[] } | undefined> {
  const samples = await heardSamples({ ffmpeg, file, scratchFile: `${scratch}.hearing.f32`, signal })
  const grid = findBeatGrid(samples, HEARING_RATE, seconds)
  return grid && { beats: grid.beats }
}
