import type { Blueprint } from '../blueprint/blueprint.ts'
import type { WordsPlace } from '../compositions/pictures/picture-settings.ts'
import type { Recipe, Step } from '../recipes/recipe.ts'
import { keptInside, type TextBox } from '../text-style/text-place.ts'
import type { TextStyle } from '../text-style/text-style.ts'
import { type StepTypeId, stepTypeOf } from './step-types.ts'

/** The steps that make a chart's Parts, and the place that a Member gave the words by hand. */
export type ChartMaker = Pick<Recipe, 'steps'> & { readonly wordsPlaced?: TextBox | undefined }

type Answers = Readonly<Record<string, readonly string[]>>

const PLACES: readonly string[] = ['top', 'middle', 'bottom']
/** A Recipe keeps to these by the steps that it has. */
const KEPT_BY_STEPS: readonly string[] = ['under_voice', 'no_music']

/** The steps that draw a Pipeline's moving words, by the Parts whose answers they keep to. */
const MOVING_WORDS: ReadonlyMap<string, Answers> = new Map<StepTypeId, Answers>([
  ['kinetic_render', { words: PLACES }],
  ['lyric_motion_render', { lyrics: PLACES, line: PLACES }],
  ['motion_promo_render', {}],
])
const PICTURES_OF_WORDS: ReadonlyMap<string, Answers> = new Map<StepTypeId, Answers>([
  ['quote_picture', { words: PLACES }],
  ['story_video', { words: PLACES }],
  ['swipe_pictures', { words: PLACES }],
])

/** The step that writes over a part of a song also chooses that part. */
const SONG_PARTS: ReadonlyMap<string, Answers> = new Map<StepTypeId, Answers>([
  ['own_line', { song: ['loudest', 'start'] }],
])

const PLACE_OF_ZONE: ReadonlyMap<unknown, WordsPlace> = new Map([
  ['top', 'top'],
  ['upper', 'top'],
  ['middle', 'middle'],
  ['lower', 'bottom'],
  ['bottom', 'bottom'],
])
const BOX = { x: 0.5, width: 0.84, height: 0.28 } as const
/** The safe part of the frame ends the first and the last. */
const BOX_CENTRES: Readonly<Record<WordsPlace, number>> = { top: 0, middle: 0.5, bottom: 1 }

/** Whether a Member can place the words of a Recipe by hand, in its fonts and animations. */
export function hasMovingWords(steps: readonly Step[]): boolean {
  return steps.some(step => MOVING_WORDS.has(stepTypeOf(step)?.id ?? ''))
}

/** Whether the next Post shows an answer about a Part. What is drawn from the Blueprint itself shows them all. */
export function keepsToAnswer({ steps, wordsPlaced }: ChartMaker, part: string, answer: string): boolean {
  const types = steps.map(step => stepTypeOf(step)?.id ?? '')
  if (types.includes('general_drawing') || KEPT_BY_STEPS.includes(answer)) return true
  return types.some(type => {
    if (wordsPlaced && MOVING_WORDS.has(type) && PLACES.includes(answer)) return false
    const answers = MOVING_WORDS.get(type) ?? PICTURES_OF_WORDS.get(type) ?? SONG_PARTS.get(type)
    return answers?.[part]?.includes(answer) ?? false
  })
}

/** Moving words stand where the chart says, unless a Member gave them a place of their own. */
export function placedByChart(style: TextStyle, { steps, blueprint }: Recipe): TextStyle {
  const drawing = steps.find(step => MOVING_WORDS.has(stepTypeOf(step)?.id ?? ''))
  const place = drawing && placeIn(blueprint, MOVING_WORDS, drawing)
  // The middle is where a beat's words stand by themselves, in more room.
  const isOwnPlace = place === 'middle' && drawing?.settings.action === 'kinetic_render'
  if (style.box || !place || isOwnPlace) return style
  return { ...style, box: keptInside({ ...BOX, y: BOX_CENTRES[place] }) }
}

/** A step that makes its part of the Post as the chart says. */
export function asOnChart(step: Step, blueprint: Blueprint | undefined): Step {
  const song = SONG_PARTS.has(stepTypeOf(step)?.id ?? '') && blueprint?.parts.find(({ id }) => id === 'song')
  if (song && song.kind === 'sound' && song.part?.choose === 'start') {
    return { ...step, settings: { ...step.settings, songPart: 'start' } }
  }
  const place = placeIn(blueprint, PICTURES_OF_WORDS, step)
  return place ? { ...step, settings: { ...step.settings, place } } : step
}

function placeIn(
  blueprint: Blueprint | undefined,
  drawings: ReadonlyMap<string, Answers>,
  step: Step,
): WordsPlace | undefined {
  const drawn = drawings.get(stepTypeOf(step)?.id ?? '') ?? {}
  const words = blueprint?.parts.find(({ id, kind }) => kind === 'words' && Object.hasOwn(drawn, id))
  return words?.kind === 'words' ? PLACE_OF_ZONE.get(words.zone) : undefined
}
