/** How a picked take takes over what was bought for the Build's first result. */
import { join } from 'node:path'
import { journalGoingOn } from '@vellora/records/builds/still-fits.ts'
import { folderOf } from '@vellora/records/checks/fixes/check-fixes.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { toolPaidBy } from '@vellora/records/costs/paid-steps.ts'
import { isOwed } from '@vellora/records/making/step-orders.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { readIfThere } from '../files/read-if-there.ts'
import { readJournal, writeStepJournal } from '../runner/journal-file.ts'
import { replaceFolder } from './post-folders.ts'

/**
 * Leaves in a folder the steps that are made already, and those that were bought from the very same files for the
 * version in `earlier`, or ordered and not collected yet. All others are made again.
 */
export async function keepWithBought(
  folder: string,
  earlier: string,
  steps: readonly Step[],
  made: readonly string[],
): Promise<void> {
  const [here, before] = [await readJournal(folder), await readJournal(earlier)]
  const bought: string[] = []

  async function isTheSame(path: string): Promise<boolean> {
    if (bought.includes(folderOf(path))) return true
    if (!made.includes(folderOf(path))) return false
    const [now, then] = await Promise.all([folder, earlier].map(at => readIfThere(join(at, path))))
    return now !== undefined && then !== undefined && now.equals(then)
  }

  for (const step of steps) {
    const tool = toolPaidBy(step)
    const entry = ownValue(before.steps, step.id)
    if (!tool || !entry) continue
    const isBought = entry.state === 'done' ? entry.jobs?.length : isOwed(entry, tool)
    if (!isBought || (await Promise.all(step.reads.map(isTheSame))).includes(false)) continue
    await replaceFolder(join(folder, step.id), join(earlier, step.id))
    bought.push(step.id)
  }

  const entries = [
    ...Object.entries(here.steps).filter(([id]) => made.includes(id)),
    ...Object.entries(before.steps).filter(([id]) => bought.includes(id)),
  ]
  const journal = { steps: Object.fromEntries(entries) }
  await writeStepJournal(folder, journalGoingOn(journal, steps, [...made, ...bought]) ?? journal)
}
