import { STEP_STAND_INS } from '../addons/routing/stand-in.ts'
import type { StepTool } from '../addons/routing/step-tools.ts'
import type { Blueprint } from '../blueprint/blueprint.ts'
import { areStrings, type Fields, isNumber, isWholeBetween } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { LAUNCH_FILM } from '../launch-film/launch-film.ts'
import { RULES_LOOK_LIMITS } from '../pipelines/pipeline-rules-look.ts'
import { EXAMPLE_BLUEPRINTS } from '../pipelines/recipe/example-blueprints.ts'
import { type FormatSettings, STORY_SECONDS } from '../posts/pipeline-format.ts'
import type { ExampleId } from '../recipes/examples.ts'
import { isTextColour } from '../text-style/text-look.ts'
import { hasDropped } from './compose/drawn-parts.ts'
import { isMusic } from './compose/part-choices.ts'
import type { FitStart } from './fit/fit-test.ts'

const SECONDS_MOST = 600

/** What the Member wants of the Posts that no AI has to make: the new Pipeline is set to it. */
export type CardWishes = {
  /** How long each Post is to be. */
  readonly seconds?: number
  /** As `#1a2b3c`, the ground first. */
  readonly colours?: readonly string[]
  readonly noMusic?: true
}

type WishingCard = CardWishes &
  Pick<FormatSettings, 'format' | 'storyKind'> & {
    readonly example: ExampleId
    readonly start?: FitStart
    readonly blueprint?: Blueprint
    readonly recipeFrom?: object
    readonly copyOf?: object
    readonly tools?: readonly StepTool[]
  }

/** How long the Posts of each Example can be, in seconds. Pictures have no length. */
export const EXAMPLE_SECONDS: Readonly<
  Record<ExampleId, { readonly min: number; readonly max: number } | undefined>
> = {
  storybook: { min: 15, max: 90 },
  lyric_motion: { min: 10, max: 45 },
  motion_promo: { min: 15, max: 55 },
  quote_picture: undefined,
  swipe_pictures: undefined,
  story: STORY_SECONDS,
  kinetic: { min: 9, max: 18 },
  launch_film: { min: LAUNCH_FILM.minSeconds, max: LAUNCH_FILM.maxSeconds },
  talking: { min: 20, max: 60 },
  footage_line: { min: 8, max: 60 },
}

/** Whether nothing paints a card's scenes, so that the Library's pictures are shown in their place. */
export function showsLibraryPictures(card: WishingCard): boolean {
  const own = STEP_STAND_INS.pictures.id
  return (card.tools ?? []).some(({ tool, stepId }) => tool === own && !hasDropped(card, stepId))
}

/** Reads them as the agent writes them, and as a chat keeps them. */
export function readCardWishes({ seconds, colours, noMusic }: Fields): CardWishes {
  const written = areStrings(colours) ? colours.map(colour => colour.trim().toLowerCase()) : []
  const own = [...new Set(written)].filter(isTextColour).slice(0, RULES_LOOK_LIMITS.colours)
  return {
    ...(isWholeBetween(seconds, 1, SECONDS_MOST) && { seconds }),
    ...(own.length > 0 && { colours: own }),
    ...(noMusic === true && { noMusic }),
  }
}

/** The same for an AI that works on the Posts; empty when there are none. */
export function wishesForAi({ seconds, colours, noMusic }: CardWishes): string {
  return [
    seconds && `It lasts ${seconds} seconds.`,
    colours && `Its colours: ${colours.join(', ')}.`,
    noMusic && 'It has no music.',
  ]
    .filter(Boolean)
    .join(' ')
}

/** What a card's Posts can't have of its wishes, a sentence for each. */
export function wishesUnmet(card: WishingCard): readonly string[] {
  const { seconds, colours, noMusic } = card
  if (card.recipeFrom ?? card.copyOf) {
    return seconds || colours || noMusic
      ? [t('A copy keeps the length, the colours and the music of the Recipe that it copies.')]
      : []
  }
  return [
    ...lengthUnmet(card),
    ...coloursUnmet(card),
    ...(noMusic && hasMusic(card) ? [t('These Posts are made to music, so they always have some.')] : []),
  ]
}

/** The wishes that a card's Posts have. */
export function wishesMet(card: WishingCard): CardWishes {
  const { seconds, colours, noMusic } = card
  if (card.recipeFrom ?? card.copyOf) return {}
  return {
    ...(seconds && lengthsOf(card) && lengthUnmet(card).length === 0 && { seconds }),
    ...(colours && coloursUnmet(card).length === 0 && { colours }),
    ...(noMusic && !hasMusic(card) && { noMusic }),
  }
}

function coloursUnmet(card: WishingCard): readonly string[] {
  const { colours = [], start, blueprint } = card
  if (colours.length === 0) return []
  if (showsLibraryPictures(card)) return [t('Pictures from your Library keep their own colours.')]
  const composed = start === 'built_fresh' && blueprint && JSON.stringify(blueprint).toLowerCase()
  return composed && !colours.some(colour => composed.includes(colour))
    ? [t('These Posts have other colours than you asked for.')]
    : []
}

function lengthUnmet(card: WishingCard): readonly string[] {
  const { seconds } = card
  const lengths = lengthsOf(card)
  if (!seconds || !lengths || (seconds >= lengths.min && seconds <= lengths.max)) return []
  return [
    lengths.min === lengths.max
      ? t('These Posts last {length} seconds, not {seconds}.', { length: lengths.min, seconds })
      : t('These Posts last {min} to {max} seconds, so {seconds} cannot be had.', { ...lengths, seconds }),
  ]
}

function lengthsOf({ example, start, blueprint, format, storyKind }: WishingCard) {
  if (format === 'picture' || (format === 'story' && storyKind === 'picture')) return undefined
  if (start !== 'built_fresh' || !blueprint) return EXAMPLE_SECONDS[example]
  const { length } = blueprint
  return isNumber(length) ? { min: length, max: length } : undefined
}

/** A picture Post's music is a switch of its Pipeline. */
function hasMusic({ example, blueprint = EXAMPLE_BLUEPRINTS[example], format }: WishingCard): boolean {
  return format !== 'picture' && blueprint.parts.some(isMusic)
}
