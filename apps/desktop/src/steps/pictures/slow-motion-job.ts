import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'

export type SlowMotionJob = {
  readonly input: string
  readonly output: string
  readonly ffmpeg: FfmpegPrograms
  readonly signal: AbortSignal
  readonly timeoutMs?: number
  readonly progress?: (progress: StepProgress) => void
  readonly now?: () => number
}

export type SlowMotionResult = {
  readonly output: string
  /** Twice the clip's. */
  readonly frames: number
  readonly way: 'rife' | 'ffmpeg'
}

export const RIFE_TIMEOUT_MS = 60 * 60_000
export const FRAME_WORK_TIMEOUT_MS = 15 * 60_000

const TOO_SHORT =
  'The clip is too short to slow down: slow motion needs at least two pictures to make new ones between.'

export function refuseTooShort(frames: number): void {
  if (frames < 2) throw new PermanentStepFailure(TOO_SHORT)
}
