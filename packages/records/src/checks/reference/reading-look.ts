import { textStart } from '../../core/cut-text.ts'
import { isOneOf, isRecord, jsonText, type ReadResult, unreadable } from '../../core/parsed.ts'
import { type AddProblem, isComplete, readFields } from '../../core/read-fields.ts'
import { choiceField, closedObject, textField } from '../../recipes/answer-fields.ts'
import type { StepSchema } from '../../recipes/answer-schema.ts'
import { POST_FONT_CATEGORIES } from '../../text-style/post-fonts.ts'
import { TEXT_LOOKS, TEXT_SIZES } from '../../text-style/text-look.ts'
import { READING_FIELDS } from './reading-fields.ts'

/** The Model that looks at a liked video's stills. */
export const READING_LOOK_MODEL = 'sonnet'

/** What the picture mostly is. */
export const READING_PICTURES = ['talking', 'filmed', 'drawn', 'photos', 'words', 'screen'] as const
export const READING_SOUNDS = ['music', 'voice', 'voice_and_music', 'none'] as const
/** Where lines of words sit, from the top down. */
export const READING_ZONES = ['top', 'upper', 'middle', 'lower'] as const
/** How a line of words comes on. */
export const READING_ARRIVALS = ['cut', 'rise', 'slam', 'type', 'sweep', 'fade'] as const
export const READING_LINES = ['quote', 'lyrics', 'speech', 'headline', 'list', 'story'] as const

export const READING_ZONES_MOST = 3
export const READING_COLOURS_MOST = 3

/** What a reading can say of a video's words, beside where they sit. */
export const READING_VOCABULARY = {
  size: TEXT_SIZES.map(({ id }) => id),
  look: TEXT_LOOKS.map(({ id }) => id),
  font: POST_FONT_CATEGORIES.map(({ id }) => id),
  arrive: READING_ARRIVALS,
  line: READING_LINES,
}
type Vocabulary = typeof READING_VOCABULARY

/** How the words of a video look. The place that is used most stands first. */
export type WordsStyle = { readonly sit: readonly (typeof READING_ZONES)[number][] } & {
  readonly [Field in keyof Vocabulary]: Vocabulary[Field][number]
}

/** What an AI sees in the stills of a liked video: its style, never its content. */
export type ReadingLook = {
  readonly words: 'none' | WordsStyle
  readonly sound: (typeof READING_SOUNDS)[number]
  /** As #rrggbb, the most used first. */
  readonly colours: readonly string[]
  /** Older readings have neither this nor `popups`. */
  readonly picture?: (typeof READING_PICTURES)[number]
  readonly popups?: boolean
}

/** What the AI is shown. */
export type ReadingShown = {
  readonly seconds: number
  readonly stills: readonly { readonly file: string; readonly second: number }[]
  readonly sound: boolean
  /** The tempo of the beat, when one was heard. */
  readonly bpm?: number
}

const HEARD_SOUNDS = ['music', 'voice', 'voice_and_music'] as const
const ANSWER_SHOWN_MOST = 2000
const COLOUR = /^#[0-9a-f]{6}$/

export function readingLookSchema({ sound }: Pick<ReadingShown, 'sound'>): StepSchema {
  const words = {
    sit: { type: 'array', maxItems: READING_ZONES_MOST, items: choiceField(READING_ZONES) },
    ...Object.fromEntries(
      Object.entries(READING_VOCABULARY).map(([field, values]) => [field, choiceField(values)]),
    ),
  }
  const fields = {
    picture: choiceField(READING_PICTURES),
    popups: { type: 'boolean' },
    wordsShown: { type: 'boolean' },
    ...words,
    ...(sound && { sound: choiceField(HEARD_SOUNDS) }),
    colours: { type: 'array', maxItems: READING_COLOURS_MOST, items: textField(7, 7) },
  }
  return closedObject(fields, Object.keys(words))
}

/** Asks for the style of a liked video. The stills lie in the folder, when one is given. */
export function readingLookPrompt(
  shown: ReadingShown,
  { folder }: { readonly folder?: string } = {},
): string {
  const { seconds, stills, sound } = shown
  const field = (name: keyof typeof READING_FIELDS) => `- ${name}: ${READING_FIELDS[name]}`
  return lines([
    "You are looking at a few still frames, in time order, of a short video that a person likes. Vellora will make that person's own new videos in the same style, so read the style, and only the style.",
    'Never describe, name or quote anything in the video: not who or what is on screen, not what the words say, not a logo or a watermark. Your answer has fixed fields, with no place for any of that.',
    '',
    `The video is ${seconds.toFixed(1)} s long. Look at each of its stills:`,
    ...stills.map(({ file, second }) => `- ${pathIn(folder, file)}: at ${second.toFixed(1)} s`),
    '',
    'Code has measured, from the whole video, its length, how fast it cuts, whether its cuts land on the beat, its slow motion and its zooms. Never judge these: stills do not show time.',
    soundLine(shown),
    '',
    'Answer these, each as one of the words given:',
    field('picture'),
    field('popups'),
    field('wordsShown'),
    'When wordsShown is true, also:',
    field('sit'),
    field('size'),
    field('look'),
    field('font'),
    field('arrive'),
    field('line'),
    ...(sound ? [field('sound')] : []),
    field('colours'),
  ])
}

/** Asks once more, after an answer that could not be used. */
export function readingLookAgainPrompt(
  prompt: string,
  { answer, problems }: { readonly answer: unknown; readonly problems: readonly string[] },
): string {
  return (
    prompt +
    lines([
      'You answered:',
      textStart(jsonText(answer), ANSWER_SHOWN_MOST),
      'Vellora could not use it:',
      ...problems.map(problem => `- ${problem}`),
      'Answer again, every problem mended.',
    ])
  )
}

/** Reads the AI's answer. Its problems are told to the AI. */
export function parseReadingLook(
  answer: unknown,
  { sound }: Pick<ReadingShown, 'sound'>,
): ReadResult<ReadingLook> {
  if (!isRecord(answer)) return unreadable('The answer is not an object with the fields asked for.')
  return readFields(addProblem => {
    const oneOf = <Value extends string>(name: string, values: readonly Value[]) => {
      const value = answer[name]
      return isOneOf(values, value) ? value : addProblem(`${name} must be one of ${values.join(', ')}.`)
    }
    const trueOrFalse = (name: string) => {
      const value = answer[name]
      return typeof value === 'boolean' ? value : addProblem(`${name} must be true or false.`)
    }
    const wordsStyle = () => {
      const style = {
        sit: readZones(answer.sit, addProblem),
        size: oneOf('size', READING_VOCABULARY.size),
        look: oneOf('look', READING_VOCABULARY.look),
        font: oneOf('font', READING_VOCABULARY.font),
        arrive: oneOf('arrive', READING_ARRIVALS),
        line: oneOf('line', READING_LINES),
      }
      return isComplete(style) ? style : undefined
    }
    return {
      sound: sound ? oneOf('sound', HEARD_SOUNDS) : 'none',
      colours: readColours(answer.colours, addProblem),
      picture: oneOf('picture', READING_PICTURES),
      popups: trueOrFalse('popups'),
      words: trueOrFalse('wordsShown') ? wordsStyle() : 'none',
    }
  })
}

export function isReadingColour(value: unknown): value is string {
  return typeof value === 'string' && COLOUR.test(value)
}

function readColours(value: unknown, addProblem: AddProblem): readonly string[] | undefined {
  if (!Array.isArray(value)) return addProblem('colours must be a list of up to 3 colours as #rrggbb.')
  const colours = new Set<string>()
  for (const item of value) {
    const colour = typeof item === 'string' ? item.trim().toLowerCase() : item
    if (isReadingColour(colour)) colours.add(colour)
    else addProblem(`The colour ${jsonText(item)} is not #rrggbb.`)
  }
  return colours.size > READING_COLOURS_MOST
    ? addProblem(`colours has ${colours.size} colours; the most is ${READING_COLOURS_MOST}.`)
    : [...colours]
}

function readZones(value: unknown, addProblem: AddProblem): WordsStyle['sit'] | undefined {
  const known = READING_ZONES.join(', ')
  if (!Array.isArray(value) || value.length === 0 || value.length > READING_ZONES_MOST) {
    return addProblem(`sit must be a list of 1 to ${READING_ZONES_MOST} of ${known}.`)
  }
  const zones = new Set<WordsStyle['sit'][number]>()
  for (const item of value) {
    if (isOneOf(READING_ZONES, item)) zones.add(item)
    else addProblem(`The place ${jsonText(item)} is not one of ${known}.`)
  }
  return [...zones]
}

function soundLine({ sound, bpm }: ReadingShown): string {
  if (!sound) return 'The video has no sound.'
  return bpm === undefined
    ? 'The video has sound. Code heard no steady beat in it.'
    : `The video has sound. Code heard a steady beat of ${bpm} beats a minute in it.`
}

function pathIn(folder: string | undefined, file: string): string {
  if (folder === undefined) return file
  return `${folder.replace(/(?<![\\/])[\\/]+$/, '')}${folder.includes('\\') ? '\\' : '/'}${file}`
}

function lines(texts: readonly string[]): string {
  return texts.map(text => `${text}\n`).join('')
}
