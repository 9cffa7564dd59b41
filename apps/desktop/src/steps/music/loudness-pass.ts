import { mediaInput } from '@vellora/records/core/media-input.ts'
import { moveOver } from '../../files/move-and-remove.ts'
import { argv } from '../../programs/argv.ts'
import type { LoudnessReading } from '../../programs/loudness.ts'
import type { ProgramRunOptions } from '../../programs/run-program.ts'
import { runToEnd } from '../../programs/run-to-end.ts'

const LOUDNESS_WITHIN = 0.5
/** Encoding lifts peaks, so the limiter stays this far below the allowed one. */
const LIMITER_HEADROOM_DB = 1

export type LoudnessTarget = {
  /** Integrated, in LUFS. */
  readonly loudness: number
  /** In dB. */
  readonly maxTruePeak: number
}

export type LoudnessPass = {
  readonly video: string
  readonly gainDb: number
  readonly maxTruePeak: number
  /** Filters that follow the limiter. */
  readonly filters?: readonly string[]
  /** The arguments that encode the sound. */
  readonly encoding: readonly string[]
}

/** Whether another pass would help. Silence can't be made louder. */
export function needsCorrection({ lufs, peak }: LoudnessReading, target: LoudnessTarget): boolean {
  if (!Number.isFinite(lufs)) return false
  return Math.abs(lufs - target.loudness) > LOUDNESS_WITHIN || peak > target.maxTruePeak
}

/** Changes a video's gain in place, under a limiter. Its picture is copied. */
export async function correctLoudness(
  ffmpeg: string,
  { video, gainDb, maxTruePeak, filters = [], encoding }: LoudnessPass,
  options: ProgramRunOptions,
): Promise<void> {
  const ceiling = 10 ** ((maxTruePeak - LIMITER_HEADROOM_DB) / 20)
  const filter = [
    `volume=${gainDb.toFixed(2)}dB`,
    `alimiter=limit=${ceiling.toFixed(3)}:level=false:attack=2:release=60`,
    'aresample=48000',
    ...filters,
  ].join(',')
  const louder = `${video}.louder.mp4`
  const args = argv`-y -loglevel error ${mediaInput(video)} -map 0:v -map 0:a -c:v copy -af ${filter} ${encoding}
    -movflags +faststart ${louder}`
  await runToEnd('Setting the loudness', ffmpeg, args, options)
  await moveOver(louder, video)
}
