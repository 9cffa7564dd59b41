import { folderOf } from '../checks/fixes/check-fixes.ts'
import { clamp } from '../core/clamp.ts'
import { isNumber, isRecord, isTextList } from '../core/parsed.ts'
import { sameJson } from '../core/same-json.ts'
import { by, type Read, readerOf } from '../core/shape.ts'
import { sendBack } from '../making/journal/journal-changes.ts'
import type { StepJournal } from '../making/journal/step-journal.ts'
import type { Recipe, Step } from '../recipes/recipe.ts'
import { hasMovingWords, takenFromChart } from '../steps/chart-answers.ts'
import { inOwnColours, namesColours } from '../steps/own-colours.ts'
import { picturesMade } from '../steps/pictures-made.ts'
import { type StepTypeId, stepTypeOf } from '../steps/step-types.ts'

/** What a Pipeline wants of its Posts, beside its Recipe. */
export const readPipelineWishes = readerOf({
  colours: isTextList,
  /** Its fonts and animations. */
  letters: isRecord,
  /** What whoever writes is told. */
  words: isRecord,
  /** What it links of the Library. */
  linked: by((links: unknown): readonly unknown[] | undefined => (Array.isArray(links) ? links : undefined)),
})
export type PipelineWishes = Read<typeof readPipelineWishes>

export type MadeBy = { readonly recipe: Recipe; readonly wishes?: PipelineWishes | undefined }

/** The steps that are made from the Member's own files. */
const FROM_LIBRARY: readonly string[] = [
  'member_files',
  'library_pictures',
  'library_scenes',
  'library_music',
  'kinetic_music',
  'bring_lyric_sources',
  'talking_clip',
  'launch_film_screens',
  'launch_film_track',
  'general_drawing',
] satisfies readonly StepTypeId[]

/**
 * The steps of a Build that would be made alike today, from the same. What its Pipeline wants of the words counts only
 * while nothing was bought: a paid voice speaks the words that were approved, and is not bought again for others.
 */
export function stepsMadeAlikeToday(
  built: MadeBy,
  now: MadeBy,
  { steps: made }: StepJournal,
): readonly string[] {
  const isBought = Object.values(made).some(({ jobs = [] }) => jobs.length > 0)
  // Older Builds did not keep what their Pipeline wanted.
  const isKnown = built.wishes !== undefined && now.wishes !== undefined
  const madeAs = (step: Step, { recipe, wishes }: MadeBy) => [
    takenFromChart(step, recipe.blueprint),
    isKnown && wishes && wishesKeptTo(step, recipe, wishes, isBought),
  ]
  const fitting: string[] = []
  for (const step of built.recipe.steps) {
    const today = now.recipe.steps.find(({ id }) => id === step.id)
    const isFromTheSame = step.reads.every(path => fitting.includes(folderOf(path)))
    if (today && isFromTheSame && sameJson(madeAs(step, built), madeAs(today, now))) fitting.push(step.id)
  }
  return fitting
}

/** The journal of a Post that goes on from the fitting steps of another; `undefined` when none of them was made. */
export function journalGoingOn(
  journal: StepJournal,
  steps: readonly Step[],
  fitting: readonly string[],
): StepJournal | undefined {
  const made = Object.entries(journal.steps)
  const kept = made.filter(([id]) => fitting.includes(id))
  if (kept.length === 0) return undefined
  const isKept = (id: string) => kept.some(([step]) => step === id)
  const ids = steps.map(({ id }) => id)
  const from = ids.find(id => !isKept(id))
  const keep = from === undefined ? [] : ids.slice(ids.indexOf(from)).filter(isKept)
  const goingOn = kept.length === made.length ? journal : { steps: Object.fromEntries(kept) }
  if (from === undefined || keep.length === 0) return goingOn
  return sendBack(goingOn, ids, { from, notes: {}, keep, problems: [], byPerson: true })
}

function wishesKeptTo(
  step: Step,
  recipe: Recipe,
  { colours, letters, words, linked }: PipelineWishes,
  isBought: boolean,
): readonly unknown[] {
  return [
    inOwnColours(step, colours),
    namesColours(step, recipe.steps) && colours,
    hasMovingWords([step]) && letters,
    step.kind === 'ai' && !isBought && withPicturesMade(words, recipe),
    FROM_LIBRARY.includes(stepTypeOf(step)?.id ?? '') && linked,
  ]
}

/** Until a Build's own Recipe is kept, its Pipeline says how many pictures the one before it makes. */
function withPicturesMade(words: PipelineWishes['words'], recipe: Recipe): PipelineWishes['words'] {
  const { min, max } = picturesMade(recipe)
  const held = (count: unknown) => (isNumber(count) ? clamp(count, min, max) : count)
  return { ...words, picturesFrom: held(words.picturesFrom), picturesTo: held(words.picturesTo) }
}
