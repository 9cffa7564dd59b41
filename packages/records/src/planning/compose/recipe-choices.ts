import type { Blueprint, BlueprintPart } from '../../blueprint/blueprint.ts'
import { isRecord, jsonText, type ReadResult, unreadable, valueRead } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { TALKING_RENDER_ACTION } from '../../footage/talking/talking.ts'
import { readTalkingStyle } from '../../footage/talking/talking-style.ts'
import { isInFolder } from '../../recipes/post-folder-paths.ts'
import type { Recipe, Step } from '../../recipes/recipe.ts'
import { parseRecipe } from '../../steps/parse-recipe.ts'
import { choosePart, isMusic, NO_MUSIC, partChoices, TAKES_OUT } from './part-choices.ts'

/** A Recipe whose Parts can be chosen about. */
export type RecipeWithBlueprint = Recipe & { readonly blueprint: Blueprint }

/** A Recipe with an answer about one of its Parts. What only a Part that went needed goes with it. */
export function chooseInRecipe(
  recipe: RecipeWithBlueprint,
  partId: string,
  choiceId: string,
): ReadResult<Recipe> {
  const chosen = choosePart(recipe.blueprint, partId, choiceId, recipe)
  if (!chosen.ok) return chosen
  const blueprint = chosen.value
  const gone = blueprint.parts.some(({ id }) => id === partId)
    ? undefined
    : recipe.blueprint.parts.find(({ id }) => id === partId)
  if (!gone) return parseRecipe({ steps: recipe.steps, blueprint })
  const maker = madeBy(gone)
  const steps =
    maker === undefined || takesFrom(blueprint, maker) ? recipe.steps : without(maker, recipe.steps)
  return parseRecipe({
    steps: isMusic(gone) ? steps.map(step => withLookMusic(step, false)) : steps,
    blueprint,
  })
}

/** Whether music can be left out; without a voice, Posts are made to it. */
export function playsUnderVoice(blueprint: Blueprint): boolean {
  const music = blueprint.parts.find(isMusic)
  return partChoices(blueprint, music?.id ?? '')?.choices.some(({ id }) => id === NO_MUSIC) ?? false
}

/** A Recipe with no music under its voice. */
export function withoutMusic(recipe: RecipeWithBlueprint): Recipe {
  const music = recipe.blueprint.parts.find(isMusic)
  return (music && valueRead(chooseInRecipe(recipe, music.id, NO_MUSIC))) ?? recipe
}

/** A Blueprint with the music and 3D pictures that a Talking Recipe's look has on, and without those it has off. */
export function asLookSays(blueprint: Blueprint, steps: readonly Step[], start?: Blueprint): Blueprint {
  const render = steps.find(({ settings }) => settings.action === TALKING_RENDER_ACTION)
  const look = readTalkingStyle(render?.settings.style)
  if (!look.ok) return blueprint
  const { music, pictures } = look.value
  const isOn = (part: BlueprintPart) =>
    isMusic(part) ? music : part.kind === 'pictures' && pictures !== 'off'
  const isInLook = (part: BlueprintPart) => isMusic(part) || part.kind === 'pictures'
  const canBeMade = (part: BlueprintPart) => {
    const maker = madeBy(part)
    return maker === undefined || steps.some(({ id }) => id === maker)
  }
  let parts: readonly BlueprintPart[] = blueprint.parts.filter(part => !isInLook(part) || isOn(part))
  for (const part of start?.parts.filter(part => isOn(part) && canBeMade(part)) ?? []) {
    if (!parts.some(({ id }) => id === part.id)) parts = placed(parts, part, start?.parts ?? [])
  }
  return { ...blueprint, parts }
}

/** The Parts that an answer took out of a Blueprint, by the one that it started from. */
export function partsToAddBack(blueprint: Blueprint, start?: Blueprint): readonly BlueprintPart[] {
  if (!start) return []
  return start.parts.filter(
    ({ id }) =>
      !blueprint.parts.some(part => part.id === id) &&
      partChoices(start, id)?.choices.some(choice => TAKES_OUT.includes(choice.id)),
  )
}

/** A Recipe with a Part back in it, and the step that makes it, both as the start has them. */
export function addPartBack(
  recipe: RecipeWithBlueprint,
  start: RecipeWithBlueprint,
  partId: string,
): ReadResult<Recipe> {
  const part = partsToAddBack(recipe.blueprint, start.blueprint).find(({ id }) => id === partId)
  if (!part) return unreadable(t('Part {id} cannot be added back.', { id: jsonText(partId) }))
  const steps = withMakerBack(recipe.steps, start.steps, madeBy(part))
  return parseRecipe({
    steps: isMusic(part) ? steps.map(step => withLookMusicOf(step, start.steps)) : steps,
    blueprint: { ...recipe.blueprint, parts: placed(recipe.blueprint.parts, part, start.blueprint.parts) },
  })
}

/** The step that makes a Part. */
export function madeBy(part: BlueprintPart): string | undefined {
  return 'from' in part && part.from && 'step' in part.from ? part.from.step : undefined
}

/** Whether anything in a Blueprint, or in a Part of one, uses what a step makes. */
export function takesFrom(plan: Blueprint | BlueprintPart, stepId: string): boolean {
  const open: unknown[] = [plan]
  while (open.length > 0) {
    const value = open.pop()
    if (isRecord(value) && value.step === stepId) return true
    if (typeof value !== 'object' || value === null) continue
    for (const inner of Object.values(value)) open.push(inner)
  }
  return false
}

function without(stepId: string, steps: readonly Step[]): readonly Step[] {
  return steps.filter(({ id }) => id !== stepId).map(step => withoutReads(step, stepId))
}

function withoutReads(step: Step, folder: string): Step {
  const { inputs } = step.settings
  const reads = step.reads.filter(path => !isInFolder(path, folder))
  if (!isRecord(inputs)) return { ...step, reads }
  const kept = Object.entries(inputs).filter(([, path]) => !isPathIn(path, folder))
  return { ...step, reads, settings: { ...step.settings, inputs: Object.fromEntries(kept) } }
}

function isPathIn(path: unknown, folder: string): boolean {
  return typeof path === 'string' && isInFolder(path, folder)
}

function withMakerBack(
  steps: readonly Step[],
  startSteps: readonly Step[],
  maker: string | undefined,
): readonly Step[] {
  const back = startSteps.find(({ id }) => id === maker)
  if (!back || steps.some(({ id }) => id === maker)) return steps
  return placed(steps, back, startSteps).map(step => {
    const start = startSteps.find(({ id }) => id === step.id)
    return start && step !== back ? withReadsOf(step, start, back.id) : step
  })
}

/** A step that reads again what its start version reads of a folder, in the order of that version. */
function withReadsOf(step: Step, start: Step, folder: string): Step {
  const returning = start.reads.filter(path => isInFolder(path, folder) && !step.reads.includes(path))
  if (returning.length === 0) return step
  const reads = [
    ...start.reads.filter(path => step.reads.includes(path) || returning.includes(path)),
    ...step.reads.filter(path => !start.reads.includes(path)),
  ]
  const { inputs } = step.settings
  const { inputs: startInputs } = start.settings
  if (!isRecord(inputs) || !isRecord(startInputs)) return { ...step, reads }
  const own = new Map(Object.entries(inputs))
  const again = Object.entries(startInputs).filter(
    ([name, path]) => own.has(name) || returning.some(returned => returned === path),
  )
  // A name that stands already keeps its place and takes the step's own path.
  const all = new Map([...again, ...own])
  return { ...step, reads, settings: { ...step.settings, inputs: Object.fromEntries(all) } }
}

function withLookMusicOf(step: Step, startSteps: readonly Step[]): Step {
  const start = startSteps.find(({ id }) => id === step.id)
  const style = start?.settings.style
  return isRecord(style) && style.music === true ? withLookMusic(step, true) : step
}

/** A step whose look has a say about music, with music on or off. */
function withLookMusic(step: Step, music: boolean): Step {
  const { style } = step.settings
  if (!isRecord(style) || typeof style.music !== 'boolean') return step
  return { ...step, settings: { ...step.settings, style: { ...style, music } } }
}

/** A list with an item in it, right after what comes before it in another order. */
function placed<Item extends { readonly id: string }>(
  list: readonly Item[],
  item: Item,
  order: readonly Item[],
): readonly Item[] {
  const before = order.slice(
    0,
    order.findIndex(({ id }) => id === item.id),
  )
  const last = list.findLastIndex(({ id }) => before.some(earlier => earlier.id === id))
  return list.toSpliced(last + 1, 0, item)
}
