import { type Blueprint, beatCutSlowShare, isPartRuleCall } from '../blueprint/blueprint.ts'
import type { WordsPlace } from '../compositions/pictures/picture-settings.ts'
import type { Recipe, Step } from '../recipes/recipe.ts'
import { keptInside, type TextBox } from '../text-style/text-place.ts'
import type { TextStyle } from '../text-style/text-style.ts'
import type { FootageCut } from '../timings/shots/beat-shots.ts'
import { type StepTypeId, stepTypeOf } from './step-types.ts'

/** The steps that make a chart's Parts, and the place that a Member gave the words by hand. */
export type ChartMaker = Pick<Recipe, 'steps'> & { readonly wordsPlaced?: TextBox | undefined }

type Answers = Readonly<Record<string, readonly string[]>>

const PLACES: readonly string[] = ['top', 'middle', 'bottom']
/** People in somebody's footage are mostly in its middle, and nobody looks where their faces are. */
const PLACES_ON_FOOTAGE: readonly string[] = ['top', 'bottom']
/** A Recipe keeps to these by the steps that it has. */
const KEPT_BY_STEPS: readonly string[] = ['under_voice', 'no_music']

/** The steps that draw a Pipeline's moving words, by the Parts whose answers they keep to. */
const MOVING_WORDS: ReadonlyMap<string, Answers> = new Map<StepTypeId, Answers>([
  ['kinetic_render', { words: PLACES }],
  ['lyric_motion_render', { lyrics: PLACES_ON_FOOTAGE, line: PLACES_ON_FOOTAGE }],
  ['motion_promo_render', {}],
])
/** The steps that are told where their words stand. A promo's captions stand over or under its scenes, a speaker's under the face. */
const PLACED_WORDS: ReadonlyMap<string, Answers> = new Map<StepTypeId, Answers>([
  ['quote_picture', { words: PLACES }],
  ['story_video', { words: PLACES }],
  ['swipe_pictures', { words: PLACES }],
  ['motion_promo_render', { captions: ['top', 'bottom'] }],
  ['talking_render', { captions: ['middle', 'bottom'] }],
  ['launch_film_self_check', { typed: PLACES }],
  ['launch_film_render', { typed: PLACES }],
])

/** The step that writes over a part of a song also chooses that part. */
const SONG_PARTS: ReadonlyMap<string, Answers> = new Map<StepTypeId, Answers>([
  ['own_line', { song: ['loudest', 'start'] }],
])
const FOOTAGE_CUTS: ReadonlyMap<string, Answers> = new Map<StepTypeId, Answers>([
  ['lyric_motion_render', { footage: ['beat', 'slow', 'uncut'] }],
])
/** The steps that bring, tell of and draw the footage as it is cut. */
const CUT_WITH_FOOTAGE: readonly string[] = [
  'bring_lyric_sources',
  'own_line',
  'lyric_motion_render',
] satisfies readonly StepTypeId[]
/** The steps that lay a voice over music. */
const VOICES_OVER_MUSIC: ReadonlyMap<string, Answers> = new Map<StepTypeId, Answers>([
  ['storybook_render', { music: ['quiet'] }],
  ['motion_promo_render', { music: ['quiet'] }],
  ['talking_render', { music: ['quiet'] }],
])
const ALL_ANSWERS = [MOVING_WORDS, PLACED_WORDS, SONG_PARTS, FOOTAGE_CUTS, VOICES_OVER_MUSIC]

const PLACE_OF_ZONE: ReadonlyMap<unknown, WordsPlace> = new Map([
  ['top', 'top'],
  ['upper', 'top'],
  ['middle', 'middle'],
  ['lower', 'bottom'],
  ['bottom', 'bottom'],
])
const BOX = { x: 0.5, width: 0.84 } as const
/** Two rows of lyrics are lower than the words of a beat, and so stand nearer to an edge. */
const BOX_HEIGHTS = { lyrics: 0.18, others: 0.28 } as const
/** The safe part of the frame ends the first and the last. */
const BOX_CENTRES: Readonly<Record<WordsPlace, number>> = { top: 0, middle: 0.5, bottom: 1 }

/** Whether a Member can place the words of a Recipe by hand, in its fonts and animations. */
export function hasMovingWords(steps: readonly Step[]): boolean {
  return steps.some(step => MOVING_WORDS.has(stepTypeOf(step)?.id ?? ''))
}

/** Whether a Recipe's chart alone says where its words stand. Over footage an AI step does, until the chart is asked. */
export function placesWordsOnChart(steps: readonly Step[]): boolean {
  return steps.some(step => {
    const type = stepTypeOf(step)?.id ?? ''
    const placed = { ...MOVING_WORDS.get(type), ...PLACED_WORDS.get(type) }
    const isAlone = Object.values(placed).some(places => places !== PLACES_ON_FOOTAGE)
    return type === 'general_drawing' || isAlone
  })
}

/** Whether the next Post shows an answer about a Part. What is drawn from the Blueprint itself shows them all. */
export function keepsToAnswer({ steps, wordsPlaced }: ChartMaker, part: string, answer: string): boolean {
  const types = steps.map(step => stepTypeOf(step)?.id ?? '')
  if (types.includes('general_drawing') || KEPT_BY_STEPS.includes(answer)) return true
  return types.some(type => {
    if (wordsPlaced && MOVING_WORDS.has(type) && PLACES.includes(answer)) return false
    return ALL_ANSWERS.some(answers => answers.get(type)?.[part]?.includes(answer))
  })
}

/** Moving words stand where the chart says, unless a Member gave them a place of their own. */
export function placedByChart(style: TextStyle, { steps, blueprint }: Recipe): TextStyle {
  const drawing = steps.find(step => MOVING_WORDS.has(stepTypeOf(step)?.id ?? ''))
  const place = drawing && placeIn(blueprint, MOVING_WORDS, drawing)
  // The middle is where a beat's words stand by themselves, in more room.
  const isOwnPlace = place === 'middle' && drawing?.settings.action === 'kinetic_render'
  if (style.box || !place || isOwnPlace) return style
  const height = BOX_HEIGHTS[drawing?.settings.action === 'lyric_motion_render' ? 'lyrics' : 'others']
  return { ...style, box: keptInside({ ...BOX, height, y: BOX_CENTRES[place] }) }
}

/** A step that makes its part of the Post as the chart says. */
export function asOnChart(step: Step, blueprint: Blueprint | undefined): Step {
  const song = SONG_PARTS.has(stepTypeOf(step)?.id ?? '') && blueprint?.parts.find(({ id }) => id === 'song')
  if (song && song.kind === 'sound' && song.part?.choose === 'start') {
    return { ...step, settings: { ...step.settings, songPart: 'start' } }
  }
  const place = placeIn(blueprint, PLACED_WORDS, step)
  return place ? { ...step, settings: { ...step.settings, place } } : step
}

/** All that a step takes from the chart: two that are equal are made alike. */
export function takenFromChart(step: Step, blueprint: Blueprint | undefined): readonly unknown[] {
  const type = stepTypeOf(step)?.id ?? ''
  return [
    asOnChart(step, blueprint),
    placeIn(blueprint, MOVING_WORDS, step),
    CUT_WITH_FOOTAGE.includes(type) && footageCutOnChart(blueprint),
    VOICES_OVER_MUSIC.has(type) && hasEvenMusic(blueprint),
    type === 'general_drawing' && blueprint,
  ]
}

export function footageCutOnChart(blueprint: Blueprint | undefined): FootageCut {
  const footage = blueprint?.parts.find(({ kind }) => kind === 'footage')
  if (footage?.kind !== 'footage' || footage.items === undefined) return {}
  if (!isPartRuleCall(footage.items)) return footage.items.length === 1 ? 'one_take' : {}
  const slowShare = beatCutSlowShare(footage.items)
  return slowShare === undefined ? {} : { slowShare }
}

/** Whether music stays as quiet as it is from start to end, instead of making way for the voice. */
export function hasEvenMusic(blueprint: Blueprint | undefined): boolean {
  return (
    blueprint?.parts.some(
      part => part.kind === 'sound' && part.role === 'music' && part.under === undefined,
    ) ?? false
  )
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
