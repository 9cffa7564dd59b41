import { join } from 'node:path'
import {
  type PipelineWishes,
  readPipelineWishes,
  stepsMadeAlikeToday,
} from '@vellora/records/builds/still-fits.ts'
import { sendBack } from '@vellora/records/making/journal/journal-changes.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { tryReadJson } from '../files/json-file.ts'
import { readJournal, writeStepJournal } from '../runner/journal-file.ts'
import { writeJson } from '../runner/step-io.ts'
import { idsOf, removeAll } from './post-folders.ts'

/** Beside a test Post's journal: what its Pipeline wanted when it was last begun. */
const WISHES_FILE = 'wishes.json'

/** The steps of a test Post that its Pipeline wants otherwise since it was begun. */
export async function stepsChangedSince(
  postFolder: string,
  recipe: Recipe,
  wishes: PipelineWishes | undefined,
): Promise<readonly string[]> {
  const before = readPipelineWishes(await tryReadJson(join(postFolder, WISHES_FILE)))
  const journal = await readJournal(postFolder)
  const fitting = stepsMadeAlikeToday({ recipe, wishes: before }, { recipe, wishes }, journal)
  return idsOf(recipe.steps).filter(id => !fitting.includes(id))
}

/** Has those steps made again when the test Post goes on. What was paid for them stays paid. */
export async function goOnWithWishes(
  postFolder: string,
  recipe: Recipe,
  wishes: PipelineWishes | undefined,
): Promise<void> {
  const journal = await readJournal(postFolder)
  const changed = await stepsChangedSince(postFolder, recipe, wishes)
  const isMade = (id: string) => Object.hasOwn(journal.steps, id)
  const madeAgain = changed.filter(isMade)
  const [from] = madeAgain
  if (from !== undefined) {
    const ids = idsOf(recipe.steps)
    const keep = ids.slice(ids.indexOf(from)).filter(id => isMade(id) && !changed.includes(id))
    const fix = { from, notes: {}, keep, problems: [], byPerson: true } as const
    await writeStepJournal(postFolder, sendBack(journal, ids, fix))
    await removeAll(...madeAgain.map(id => join(postFolder, id)))
  }
  if (wishes) await writeJson(join(postFolder, WISHES_FILE), wishes)
}
