/** The words of every failure that is only a stop. */
export const STOPPED = 'Making was stopped.'

const FILE_IN_USE = /permission denied|used by another process|resource busy/i

export class ProgramCouldNotStart extends Error {
  override name = 'ProgramCouldNotStart'
}

export class ProgramTimedOut extends Error {
  override name = 'ProgramTimedOut'
}

/** A program that ended by itself, and not well. */
export class ProgramEndedWithError extends Error {
  override name = 'ProgramEndedWithError'
  readonly code: number | null
  readonly signal: string | null

  constructor(message: string, end: { readonly code: number | null; readonly signal: string | null }) {
    super(message)
    this.code = end.code
    this.signal = end.signal
  }

  /** Whether it turned down its file. A crash says nothing about the file, which may be read the next time. */
  get refused(): boolean {
    if (this.code === null) return false
    const signed = this.code | 0
    return signed !== 0 && Math.abs(signed) <= 255
  }
}

export function stoppedError(): Error {
  return new Error(STOPPED)
}

export function saysFileInUse(text: string): boolean {
  return FILE_IN_USE.test(text)
}
