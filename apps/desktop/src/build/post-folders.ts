import { constants } from 'node:fs'
import { cp } from 'node:fs/promises'
import { join } from 'node:path'
import { THE_LOOK_FOLDER } from '@vellora/records/builds/build-folder.ts'
import type { Fix } from '@vellora/records/checks/fixes/check-fixes.ts'
import { stepsMadeAgain } from '@vellora/records/checks/fixes/steps-made-again.ts'
import { sendBack } from '@vellora/records/making/journal/journal-changes.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { moveOver, remove } from '../files/move-and-remove.ts'
import { JOURNAL_FILE, readJournal, writeStepJournal } from '../runner/journal-file.ts'
import { keepLastAnswers } from '../runner/last-answers.ts'
import { exists } from '../runner/run-step.ts'

/**
 * Links stay as they are written: a resolved one would point into a try that is deleted later. So do the files' times,
 * which tell whether a step was made last by its paid tool or by the free one of the draft.
 */
export const COPY_WHOLE = {
  recursive: true,
  preserveTimestamps: true,
  verbatimSymlinks: true,
  mode: constants.COPYFILE_FICLONE,
} as const

/**
 * Replaces `to` by a copy of a Post folder without its Look. The copy gets its name only after `prepare`, so a folder
 * that a crash left half copied, or with the old journal, is never taken for begun.
 */
export async function copyPostFolder(
  from: string,
  to: string,
  prepare?: (copy: string) => Promise<void>,
): Promise<void> {
  const partial = `${to}.partial`
  await removeAll(partial)
  await cp(from, partial, { ...COPY_WHOLE, filter: path => path !== join(from, THE_LOOK_FOLDER) })
  await prepare?.(partial)
  // The journal first: half a folder must not pass for a made one.
  await removeAll(join(to, JOURNAL_FILE), to)
  await moveOver(partial, to)
}

/** Has the steps from the fix's first one on made again, with its notes and their last answers. */
export async function sendFolderBack(folder: string, steps: readonly Step[], fix: Fix): Promise<void> {
  const journal = await readJournal(folder)
  await keepLastAnswers(folder, stepsMadeAgain(fix, steps), journal)
  await writeStepJournal(folder, sendBack(journal, idsOf(steps), fix))
}

/** Puts a copy of another folder in place of one; of a missing folder there is none. */
export async function replaceFolder(folder: string, by: string): Promise<void> {
  await removeAll(folder)
  if (await exists(by)) await cp(by, folder, COPY_WHOLE)
}

/** Removes files and folders; one that is missing is no failure. */
export async function removeAll(...paths: readonly string[]): Promise<void> {
  for (const path of paths) await remove(path)
}

export function idsOf(steps: readonly { readonly id: string }[]): readonly string[] {
  return steps.map(({ id }) => id)
}
