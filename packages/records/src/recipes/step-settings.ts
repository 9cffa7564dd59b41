import type { ReadResult } from '../core/parsed.ts'

/** A step as the reader of its settings takes it: they may hold anything. */
export type WrittenStep = {
  readonly settings?: unknown
  /** Only paths inside the folders of earlier steps. */
  readonly reads?: readonly string[]
  readonly writes?: unknown
}

/** The names of the settings that are not among the known ones. */
export function otherSettings(
  settings: Readonly<Record<string, unknown>>,
  known: readonly string[],
): readonly string[] {
  return Object.keys(settings).filter(name => !known.includes(name))
}

/** Whether a step writes a file that does not end as it should. */
export function writesOther(writes: unknown, ending: string): writes is string {
  return typeof writes === 'string' && !writes.toLowerCase().endsWith(ending)
}

/** The reader of a step's settings as the check of its type. */
export function problemsOf<Step>(
  read: (step: Step) => ReadResult<unknown>,
): (step: Step) => readonly string[] {
  return step => {
    const result = read(step)
    return result.ok ? [] : result.problems
  }
}
