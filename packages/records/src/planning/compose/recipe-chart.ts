import {
  type Blueprint,
  type BlueprintPart,
  linkedKindOf,
  type PartKind,
  type SoundPart,
} from '../../blueprint/blueprint.ts'
import { ownValue } from '../../core/own-value.ts'
import { exampleBlueprint, fittingExampleBlueprint } from '../../pipelines/recipe/example-blueprints.ts'
import type { SavedRecipeVersion } from '../../pipelines/recipe/recipe-versions.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import type { ChartMaker } from '../../steps/chart-answers.ts'
import { LIBRARY_MUSIC_ACTION } from '../../steps/library-steps.ts'
import { partChoices } from './part-choices.ts'
import { EXAMPLE_WORDS, LIBRARY_MUSIC_UNDER, type PartWords, wordsOfKind } from './part-words.ts'
import { asLookSays, partsToAddBack } from './recipe-choices.ts'

/** Where a Post shows a Part, in the order of the chart. */
export const PLACE_ORDER = ['on_screen', 'on_top', 'you_hear'] as const
export type ChartPlace = (typeof PLACE_ORDER)[number]

/** For `t`. */
export const PLACE_WORDS: Readonly<Record<ChartPlace, string>> = {
  on_screen: 'On screen',
  on_top: 'On top',
  you_hear: 'You hear',
}

export type ChartIcon = 'film' | 'words' | 'voice' | 'note' | 'picture'

/** One Part as the Recipe chart shows it. Its texts are for `t`. */
export type ChartRow = PartWords & {
  readonly part: string
  readonly kind: PartKind
  readonly place: ChartPlace
  readonly icon: ChartIcon
  /** Whether there is something to choose about it. */
  readonly choices: boolean
}

/** A Part that can be put back. */
export type AddBackRow = { readonly part: string; readonly label: string; readonly title: string }

const PLACES: Readonly<Record<PartKind, ChartPlace>> = {
  footage: 'on_screen',
  pictures: 'on_screen',
  scene: 'on_screen',
  words: 'on_top',
  sound: 'you_hear',
}

/** What every Post of a Recipe is made of, with the choices that its maker keeps to. */
export function recipeChart(
  blueprint: Blueprint,
  example: ExampleId,
  maker?: ChartMaker,
): readonly ChartRow[] {
  const rows = blueprint.parts.map(part => rowOf(part, blueprint, example, maker))
  return PLACE_ORDER.flatMap(place => rows.filter(row => row.place === place))
}

/** The Blueprint that a version's chart shows; a version may have none. */
export function chartBlueprint({
  blueprint,
  example,
  steps,
}: Pick<SavedRecipeVersion, 'blueprint' | 'example' | 'steps'>): Blueprint | undefined {
  const own = blueprint ?? fittingExampleBlueprint(example, steps)
  return own && asLookSays(own, steps, exampleBlueprint(example))
}

export function chartAddBack(blueprint: Blueprint, example: ExampleId): readonly AddBackRow[] {
  return partsToAddBack(blueprint, exampleBlueprint(example)).map(part => ({
    part: part.id,
    label: 'Add music',
    title: wordsOf(part, example).title,
  }))
}

function rowOf(
  part: BlueprintPart,
  blueprint: Blueprint,
  example: ExampleId,
  maker: ChartMaker | undefined,
): ChartRow {
  const words = wordsOf(part, example)
  const choices = partChoices(blueprint, part.id, maker)
  const chosen = choices?.choices.find(({ id }) => id === choices.chosen)
  return {
    part: part.id,
    kind: part.kind,
    place: PLACES[part.kind],
    icon: iconOf(part),
    ...words,
    ...(part.kind === 'sound' && isLibraryMusic(part, maker) && { line: LIBRARY_MUSIC_UNDER }),
    pick: chosen?.label ?? words.pick,
    choices: choices !== undefined,
  }
}

/** A Part of a fresh Recipe may bear the name of one of the Example's, and come from elsewhere. */
function wordsOf(part: BlueprintPart, example: ExampleId): PartWords {
  const named = exampleBlueprint(example)?.parts.find(({ id }) => id === part.id)
  const isAsNamed = named !== undefined && linkedKindOf(named) === linkedKindOf(part)
  return (isAsNamed ? ownValue(EXAMPLE_WORDS[example], part.id) : undefined) ?? wordsOfKind(part)
}

/** Whether a step takes a voice's music from the Library in place of having it made. */
function isLibraryMusic({ from }: SoundPart, maker: ChartMaker | undefined): boolean {
  const madeBy = from && 'step' in from ? from.step : undefined
  return (
    maker?.steps.some(({ id, settings }) => id === madeBy && settings.action === LIBRARY_MUSIC_ACTION) ??
    false
  )
}

function iconOf(part: BlueprintPart): ChartIcon {
  switch (part.kind) {
    case 'footage':
      return 'film'
    case 'words':
      return 'words'
    case 'sound':
      return part.role === 'voice' ? 'voice' : 'note'
    default:
      return 'picture'
  }
}
