import {
  isNumber,
  isPositive,
  isRecord,
  isShare,
  isText,
  isTextList,
  isWholePositive,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { cleanCloudWord } from './word-cloud-words.ts'

/** The numbers, colours and words of the word cloud's look, in pixels of its frame where not told otherwise. */
export type WordCloudRules = {
  readonly width: number
  readonly height: number
  readonly fps: number
  /** How large each kind of word is, beside the others. */
  readonly roles: { readonly filler: number; readonly normal: number; readonly key: number }
  /** In ems for each gap between two letters. */
  readonly tracking: number
  /** From line to line, as a share of the lower one's largest word. */
  readonly leading: number
  readonly marginLeft: number
  readonly marginRight: number
  readonly top: number
  /** By what share of its measured width a word is taken to be wider, and an italic one even more. */
  readonly measurePad: number
  readonly italicPad: number
  readonly edge: number
  /** How far the first line's bottom is moved down, as a share of its largest word. */
  readonly rise: number
  readonly maxHeight: number
  readonly stopwords: ReadonlySet<string>
  readonly colours: Readonly<Record<'white' | 'ink' | 'gold' | 'deepGold' | 'cream', string>>
  readonly quoteMarks: { readonly open: string; readonly close: string }
  readonly goldEdge: string
  readonly strongEdge: string
  /** The cells in which the picture behind a word is judged. */
  readonly grid: { readonly width: number; readonly height: number }
  /** The spread of brightness from which a background is neither dark nor bright. */
  readonly mixed: number
  /** The start of the subtitle file. */
  readonly header: string
}

type Rule<Value> = {
  readonly is: (value: unknown) => value is Value
  readonly otherwise: Value
  readonly mustBe: string
}

const FILE = 'director/word-cloud.json'
const ASS_COLOUR = /^&H[0-9A-F]{8}&$/

export function parseWordCloudRules(value: unknown): ReadResult<WordCloudRules> {
  if (!isRecord(value)) return unreadable(`has ${FILE} missing or not an object.`)
  const problems: string[] = []
  const wrong = new Set<string>()
  const read = <Value>(key: string, { is, otherwise, mustBe }: Rule<Value>): Value => {
    const found = value[key]
    if (is(found)) return found
    wrong.add(key)
    problems.push(
      t('has {key} {given} in {file}, which must be {what}.', {
        key,
        given: jsonText(found),
        file: FILE,
        what: mustBe,
      }),
    )
    return otherwise
  }

  const rules: WordCloudRules = {
    width: read('W', whole('a whole number of pixels above 0')),
    height: read('H', whole('a whole number of pixels above 0')),
    fps: read('FPS', whole('a whole number of frames a second above 0')),
    roles: {
      filler: read('FILLER', above0('a share of the base size above 0')),
      normal: read('NORMAL', above0('a share of the base size above 0')),
      key: read('KEY', above0('a share of the base size above 0')),
    },
    tracking: read('TRACKING', { is: isNumber, otherwise: 0, mustBe: 'a number of ems' }),
    leading: read('LEADING', above0("a share of the line's largest word above 0")),
    marginLeft: read('MARGIN_L', from0('a number of pixels, 0 or more')),
    marginRight: read('MARGIN_R', from0('a number of pixels, 0 or more')),
    top: read('TOP_Y', from0('a number of pixels, 0 or more')),
    italicPad: read('ITALIC_PAD', from0("a share of a word's width, 0 or more")),
    measurePad: read('MEASURE_PAD', from0("a share of a word's width, 0 or more")),
    edge: read('EDGE', from0('a number of pixels, 0 or more')),
    rise: read('RISE', from0("a share of a word's size, 0 or more")),
    maxHeight: read('ANIMATED_TEXT_H', above0('a number of pixels above 0')),
    // Cleaned like the words that they are held against, or "i'm" would never meet "I'm".
    stopwords: new Set(
      read('STOPWORDS', { is: isTextList, otherwise: [], mustBe: 'a list of words' }).map(cleanCloudWord),
    ),
    colours: {
      white: read('WHITE', colour('&H00FFFFFF&')),
      ink: read('INK', colour('&H0030231B&')),
      gold: read('GOLD', colour('&H0044B5F2&')),
      deepGold: read('DEEP_GOLD', colour('&H001E9AD9&')),
      cream: read('CREAM', colour('&H00E6F3FA&')),
    },
    quoteMarks: { open: read('OPEN_Q', QUOTE_MARK), close: read('CLOSE_Q', QUOTE_MARK) },
    goldEdge: read('GOLD_EDGE', TAGS),
    strongEdge: read('STRONG_EDGE', TAGS),
    grid: {
      width: read('GRID_W', whole('a whole number of cells above 0')),
      height: read('GRID_H', whole('a whole number of cells above 0')),
    },
    mixed: read('MIXED', { is: isShare, otherwise: 0, mustBe: 'a spread from 0 to 1' }),
    header: read('HEADER', HEADER),
  }
  if (!['W', 'MARGIN_L', 'MARGIN_R', 'EDGE'].some(key => wrong.has(key)) && wordRoom(rules) <= 0)
    problems.push(
      t('has MARGIN_L, MARGIN_R and EDGE in {file} that leave no room for a word in W.', { file: FILE }),
    )
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: rules }
}

/** The width that a line of words may fill. */
export function wordRoom({
  width,
  marginLeft,
  marginRight,
  edge,
}: Pick<WordCloudRules, 'width' | 'marginLeft' | 'marginRight' | 'edge'>): number {
  return width - marginLeft - marginRight - 2 * edge
}

const QUOTE_MARK = textRule(text => [...text].length === 1, 'one quotation mark')
const TAGS = textRule(text => text.startsWith('\\'), 'ASS tags, starting with a backslash')
const HEADER = textRule(
  text => text.includes('{font}'),
  "the ASS file's start, with {font} where the font's name goes",
)

function whole(mustBe: string): Rule<number> {
  return { is: isWholePositive, otherwise: 1, mustBe }
}

function above0(mustBe: string): Rule<number> {
  return { is: isPositive, otherwise: 1, mustBe }
}

function from0(mustBe: string): Rule<number> {
  return { is: (value): value is number => isNumber(value) && value >= 0, otherwise: 0, mustBe }
}

function colour(example: string): Rule<string> {
  return textRule(text => ASS_COLOUR.test(text), `an ASS colour like ${example}`)
}

function textRule(fits: (text: string) => boolean, mustBe: string): Rule<string> {
  return { is: (value): value is string => isText(value) && fits(value), otherwise: '', mustBe }
}
