/*
 * Marks steps of a Post as not yet made by dropping their entries from its journal. One way in
 * keeps what the dropped steps were answered and bought, for the new making to take up; the other
 * forgets it. Both then rewrite the journal through the same helper.
 */
import { resolve } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { makeAfreshAfter } from '@vellora/records/making/journal/journal-changes.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { type Clock, systemClock } from '../base/clock.ts'
import { WordedError } from '../base/worded-error.ts'
import { readJournal, writeStepJournal } from './journal-file.ts'
import { forgetKept, keepOfSteps } from './kept-before.ts'

/** Has every step after one made again, when a person changed what that one wrote. */
export async function forgetStepsAfterStep(
  postFolder: string,
  { steps }: Pick<Recipe, 'steps'>,
  step: string,
  clock: Clock = systemClock,
): Promise<void> {
  const ids = steps.map(({ id }) => id)
  const position = ids.indexOf(step)
  if (position < 0) {
    throw new WordedError(
      sentence(`Step "{id}" is not one of the Recipe's steps, so nothing can be made again after it.`, {
        id: step,
      }),
    )
  }
  const madeAgain = steps.slice(position + 1)
  const journal = await readJournal(resolve(postFolder))
  // Before the journal changes, because this needs the entries that the change drops.
  await keepOfSteps(postFolder, madeAgain, journal)
  await changeJournal(postFolder, clock, journal => makeAfreshAfter(journal, ids, position))
}

/** Has these steps made again, from something else. */
export async function forgetSteps(
  postFolder: string,
  steps: readonly string[],
  clock: Clock = systemClock,
): Promise<void> {
  await forgetKept(postFolder)
  // Position -1 lies before the first id, so the whole list is dropped, while what it paid moves
  // to `spentBefore`.
  await changeJournal(postFolder, clock, journal => makeAfreshAfter(journal, steps, -1))
}

async function changeJournal(
  postFolder: string,
  clock: Clock,
  change: (journal: StepJournal) => StepJournal,
): Promise<void> {
  const folder = resolve(postFolder)
  // A damaged journal throws while it is read, so nothing is written over it.
  await writeStepJournal(folder, change(await readJournal(folder)), clock)
}
