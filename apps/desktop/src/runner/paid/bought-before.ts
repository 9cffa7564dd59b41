/**
 * What the paid steps of a Post bought before it was sent back. A step that would order the same again takes that: a
 * note about the title is no reason to pay for the voice anew, or to get another one.
 */
import { constants } from 'node:fs'
import { cp } from 'node:fs/promises'
import { join } from 'node:path'
import { type Fix, paidToolOf } from '@vellora/records/checks/fixes/check-fixes.ts'
import { stepsMadeAgain } from '@vellora/records/checks/fixes/steps-made-again.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { jsonFile, tryReadJson } from '../../files/json-file.ts'
import { remove } from '../../files/move-and-remove.ts'
import { entryOf, type RunState } from '../run-state.ts'
import { inPostFolder } from '../run-step.ts'
import type { BoughtBefore, StepContext } from '../run-types.ts'

/** Whether a step's order would be the same for these other files in place of its inputs. */
export type IsOrderedFor = (inputs: readonly string[]) => Promise<boolean>

const BOUGHT_FOLDER = 'rounds/bought'
/** Written last, so that what was copied in part is never taken. */
const STEP_FILE = 'step.json'

/** Keeps what a fix or a Redo makes again though it isn't about it; `anew` are more steps that it is about. */
export async function keepBoughtBefore(
  { folder, steps, journal }: RunState,
  fix: Fix,
  anew: readonly string[] = [],
): Promise<void> {
  const blamed = [fix.from, ...fix.problems.map(({ step }) => step), ...anew]
  const madeAgain = stepsMadeAgain(fix, steps)
  for (const step of madeAgain) if (blamed.includes(step.id)) await forgetBought(folder, step)
  await keepBought(
    folder,
    madeAgain.filter(({ id }) => !blamed.includes(id)),
    journal(),
  )
}

/** Keeps what the finished ones of these steps bought, each in place of what it bought earlier. */
export async function keepBought(
  postFolder: string,
  madeAgain: readonly Step[],
  journal: StepJournal,
): Promise<void> {
  for (const step of madeAgain) {
    const { state, assets = [] } = entryOf(journal, step.id) ?? {}
    // What came from the Library in place of a purchase is chosen anew.
    if (!paidToolOf(step) || state !== 'done' || assets.length > 0) continue
    // Files may be gone, and then it has to be bought again.
    await keep(postFolder, step).catch(() => forgetBought(postFolder, step))
  }
}

export async function boughtBefore(postFolder: string, step: Step): Promise<BoughtBefore | undefined> {
  if (!paidToolOf(step)) return undefined
  const { place, inputs, output } = placesOf(postFolder, step)
  return sameJson(await tryReadJson(join(place, STEP_FILE)), orderedBy(step)) ? { inputs, output } : undefined
}

/** Of one step, or of all. */
export function forgetBought(postFolder: string, step?: Step): Promise<void> {
  return remove(step ? placesOf(postFolder, step).place : inPostFolder(postFolder, BOUGHT_FOLDER))
}

/** Takes what was bought before, if the same is to be ordered now. */
export async function takeBought(
  { bought, output, earlierJobs, earlierOrdering }: StepContext,
  isOrderedFor: IsOrderedFor,
): Promise<boolean> {
  // What an order of this making became is collected first.
  if (!bought || earlierJobs.length > 0 || earlierOrdering) return false
  if (!(await isOrderedFor(bought.inputs).catch(() => false))) return false
  await copy(bought.output, output)
  return true
}

async function keep(postFolder: string, step: Step): Promise<void> {
  const { place, inputs, output } = placesOf(postFolder, step)
  await remove(place)
  for (const [index, path] of inputs.entries()) {
    await copy(inPostFolder(postFolder, step.reads[index] ?? ''), path)
  }
  await copy(inPostFolder(postFolder, step.writes), output)
  await jsonFile(join(place, STEP_FILE)).write(orderedBy(step))
}

function placesOf(postFolder: string, { id, reads }: Step) {
  const place = inPostFolder(postFolder, `${BOUGHT_FOLDER}/${id}`)
  return {
    place,
    inputs: reads.map((_, index) => join(place, `input-${index}`)),
    output: join(place, 'output'),
  }
}

function orderedBy({ tool, settings }: Step) {
  return { tool, settings }
}

function copy(from: string, to: string): Promise<void> {
  return cp(from, to, { recursive: true, mode: constants.COPYFILE_FICLONE })
}
