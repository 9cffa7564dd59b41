import { mkdirSync, unlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { START_HIDDEN_ARG } from '../shell/login-item.ts'

/** On the command line of a start that an update made. */
export const UPDATED_ARG = '--updated'

const OPEN_MARK = 'open-after-update'

export function startedAfterUpdate(args: readonly string[]): boolean {
  return args.includes(UPDATED_ARG)
}

/** The arguments of a start that opens its window, made from those of this run. */
export function relaunchArgs([, ...args]: readonly string[]): readonly string[] {
  return args.filter(argument => argument !== START_HIDDEN_ARG && argument !== UPDATED_ARG)
}

/** Has the start after an update open its window. */
export function markOpenAfterUpdate(dataFolder: string): void {
  try {
    mkdirSync(dataFolder, { recursive: true })
    writeFileSync(join(dataFolder, OPEN_MARK), '')
  } catch {
    // The new version then starts in the tray.
  }
}

/** Removes the mark, and says whether it was there. */
export function takeOpenAfterUpdateMark(dataFolder: string): boolean {
  try {
    unlinkSync(join(dataFolder, OPEN_MARK))
    return true
  } catch {
    return false
  }
}
