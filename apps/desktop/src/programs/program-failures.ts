import type { Wording } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../base/worded-error.ts'
/** The words of every failure that is only a stop. */
export const STOPPED = 'Making was stopped.'

const FILE_IN_USE = /permission denied|used by another process|resource busy/i

/** Windows ends a program that crashed with such a code. On other systems it has a signal in place of one. */
const WINDOWS_CRASHES = { from: 0xc0000000, to: 0xcfffffff }

export class ProgramCouldNotStart extends WordedError {
  override name = 'ProgramCouldNotStart'
}

export class ProgramTimedOut extends WordedError {
  override name = 'ProgramTimedOut'
}

/** A program that ended by itself, and not well. */
export class ProgramEndedWithError extends WordedError {
  override name = 'ProgramEndedWithError'
  readonly code: number | null
  readonly signal: string | null

  constructor(wording: Wording, end: { readonly code: number | null; readonly signal: string | null }) {
    super(wording)
    this.code = end.code
    this.signal = end.signal
  }

  /**
   * Whether it turned down its file. A crash says nothing about the file, which may be read the next time. FFmpeg's
   * own codes are large: 3199971767 for a damaged file, of which other systems than Windows keep the last byte, 183.
   */
  get refused(): boolean {
    if (this.code === null || this.code === 0) return false
    return this.code < WINDOWS_CRASHES.from || this.code > WINDOWS_CRASHES.to
  }
}

export function stoppedError(): Error {
  return new Error(STOPPED)
}

export function saysFileInUse(text: string): boolean {
  return FILE_IN_USE.test(text)
}

/** Whether a program turned down its input for good: it didn't crash, wasn't stopped, and found the file free. */
export function isRefusal(error: unknown, signal: AbortSignal): error is ProgramEndedWithError {
  return (
    error instanceof ProgramEndedWithError &&
    error.refused &&
    !signal.aborted &&
    !saysFileInUse(error.message)
  )
}

/** The result of work on a file, or `undefined` when a program refused the file. */
export async function orUnreadable<Result>(
  signal: AbortSignal,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  try {
    return await work()
  } catch (error) {
    if (isRefusal(error, signal)) return undefined
    throw error
  }
}
