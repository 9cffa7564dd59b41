import {
  type Blueprint,
  type BlueprintPart,
  isPartRuleCall,
  linkedKindOf,
} from '../../blueprint/blueprint.ts'
import { PICTURE_REEL_ACTION } from '../../compositions/pictures/picture-reel.ts'
import { TALKING_RENDER_ACTION } from '../../footage/talking/talking.ts'
import { EXAMPLE_BLUEPRINTS, exampleBlueprint } from '../../pipelines/recipe/example-blueprints.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import type { Step } from '../../recipes/recipe.ts'
import { isGeneralDrawing } from '../../steps/fresh-steps.ts'
import type { FitStart } from '../fit/fit-test.ts'
import { isMusic, partChoices, TAKES_OUT } from './part-choices.ts'
import { asLookSays, madeBy, takesFrom } from './recipe-choices.ts'

/** A Blueprint beside what is drawn. */
type Misdrawn = {
  /** Its Parts that no step draws or plays. */
  readonly never: readonly BlueprintPart[]
  /** What is drawn or played although the Blueprint leaves it out. */
  readonly always: readonly BlueprintPart[]
}

/**
 * The Parts that an Example's own steps draw: they read no Blueprint. `undefined` where a step draws the Blueprint
 * itself, whatever it lists.
 */
export function drawnParts(example: ExampleId, steps: readonly Step[]): readonly BlueprintPart[] | undefined {
  const own = exampleBlueprint(example)
  if (!own || steps.some(isGeneralDrawing)) return undefined
  return asLookSays({ ...own, parts: own.parts.filter(part => hasMaker(part, steps)) }, steps).parts
}

export function misdrawn(example: ExampleId, steps: readonly Step[], { parts }: Blueprint): Misdrawn {
  const drawn = drawnParts(example, steps)
  if (!drawn) return { never: [], always: [] }
  // Another step may make a Part in place of the Example's own.
  const swapped = exampleBlueprint(example)?.parts.filter(part => !hasMaker(part, steps)) ?? []
  const left = [...drawn, ...swapped].map(kindOf)
  const never = parts.filter(part => {
    const place = left.indexOf(kindOf(part))
    if (place >= 0) left.splice(place, 1)
    return place < 0 && !(isMusic(part) && steps.some(playsPicturesToMusic))
  })
  const asked = new Set(parts.map(kindOf))
  return { never, always: drawn.filter(part => !asked.has(kindOf(part))) }
}

/**
 * Whether an adapted Recipe has lost a step of its Example: no Part of the kind that it makes is left. An AI may write a
 * Part without the steps that it comes from.
 */
export function hasDropped(
  {
    example,
    start,
    blueprint,
  }: { readonly example: ExampleId; readonly start?: FitStart; readonly blueprint?: Blueprint },
  stepId: string,
): boolean {
  if (start !== 'adapted' || !blueprint) return false
  const made = EXAMPLE_BLUEPRINTS[example].parts.filter(part => takesFrom(part, stepId)).map(kindOf)
  return made.length > 0 && !blueprint.parts.some(part => made.includes(kindOf(part)))
}

/** Whether an Example's steps can be changed so that they make their Posts without a Part. */
export function canGoWithout(example: ExampleId, steps: readonly Step[], part: BlueprintPart): boolean {
  if (part.kind === 'pictures') return steps.some(({ settings }) => settings.action === TALKING_RENDER_ACTION)
  const own = exampleBlueprint(example)
  const choices = own && partChoices(own, part.id)?.choices
  return choices?.some(({ id }) => TAKES_OUT.includes(id)) ?? false
}

/** A picture Post has a track where its Channel plays one. */
export function playsPicturesToMusic({ settings }: Step): boolean {
  return settings.action === PICTURE_REEL_ACTION
}

function hasMaker(part: BlueprintPart, steps: readonly Step[]): boolean {
  const maker = madeBy(part)
  return maker === undefined || steps.some(({ id }) => id === maker)
}

/** Two Parts of a kind are drawn alike: the words of an AI step, or captions, the Member's files, or what Vellora makes. */
function kindOf(part: BlueprintPart): string {
  const role = part.kind === 'sound' ? part.role : ''
  const rule = part.kind === 'words' && isPartRuleCall(part.items) ? part.items.rule : ''
  return [part.kind, role, rule, isMusic(part) ? '' : linkedKindOf(part)].join('/')
}
