import type { TimeStretch } from '../../timings/time-stretches.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import type { CloudSide, TextMeasure } from './word-cloud-layout.ts'
import { authorLines, authorPlace, wordLines } from './word-cloud-lines.ts'
import type { WordCloudRules } from './word-cloud-rules.ts'
import {
  type CloudScript,
  type CloudWord,
  MAIN_FONT,
  pagesOfShot,
  styledShots,
  wordsOfShot,
} from './word-cloud-shots.ts'
import {
  type Brightness,
  behind,
  blockIsBright,
  grabbed,
  grabsOf,
  inkOf,
  type WordCloudGrab,
} from './word-cloud-tone.ts'
import { wordCloudFontName } from './word-cloud-widths.ts'
import { cleanCloudWord } from './word-cloud-words.ts'

export type WordCloudInput = CloudScript & {
  readonly words: readonly HeardWord[]
  readonly shots: readonly TimeStretch[]
  readonly rules: WordCloudRules
  readonly width: TextMeasure
  readonly brightness: Brightness
  /** Whose the quote is. */
  readonly author?: string
}

const AUTHOR_GAP = 40
const LINE_BREAKS = /[\r\n\u2028\u2029]+/g
/** What would be read as more than the letters of a subtitle. */
const ASS_CODES = /[{}\\]/g

/** The frames that have to be read before the subtitles are written for good. */
export function wordCloudGrabs({
  words,
  shots,
  rules,
}: Pick<WordCloudInput, 'words' | 'shots' | 'rules'>): readonly WordCloudGrab[] {
  const isDrawn = (place: number) => cleanCloudWord(words[place]?.word ?? '') !== ''
  return shots
    .filter(shot => wordsOfShot(words, shot).some(isDrawn))
    .flatMap(shot => {
      const grabs = grabsOf(shot, rules)
      return [grabs.words, grabs.block]
    })
}

/** The words that are seen together, and when. */
export function wordCloudBlocks({
  words,
  shots,
  rules,
  width,
  ...script
}: Omit<WordCloudInput, 'brightness'>): readonly (TimeStretch & { readonly text: string })[] {
  return styledShots(words, shots, rules, script).flatMap((shotWords, index) => {
    const shot = shots[index]
    if (!shot) return []
    return pagesOfShot(shotWords, shot, sideOf(index), rules, width).map(page => ({
      text: page.words.map(({ text }) => text).join(' '),
      start: Math.max(page.words[0]?.spoken.start ?? 0, shot.start),
      end: page.end,
    }))
  })
}

/** The subtitle file that shows a Reel's words as they are spoken. */
export function wordCloudAss(input: WordCloudInput): string {
  const { words, shots, rules } = input
  const author = authorText(input.author)
  const lines = styledShots(words, shots, rules, input).flatMap((shotWords, index) =>
    shotLines(shotWords, index, author, input),
  )
  const header = rules.header.replace('{font}', () => wordCloudFontName(MAIN_FONT))
  return `${header}${lines.join('\n')}\n`
}

function shotLines(
  words: readonly CloudWord[],
  index: number,
  author: string,
  { shots, rules, width, brightness }: WordCloudInput,
): readonly string[] {
  const shot = shots[index]
  if (!shot || words.every(({ text }) => text === '')) return []
  const side = sideOf(index)
  const grabs = grabsOf(shot, rules)
  const cells = grabbed(brightness, grabs.words)
  const isBright = blockIsBright(grabbed(brightness, grabs.block))

  return pagesOfShot(words, shot, side, rules, width).flatMap(page => {
    const from = Math.max(page.words[0]?.spoken.start ?? 0, shot.start)
    const placed = page.block.placed.flatMap(({ size, x, y }, place) => {
      const word = page.words[place]
      return word ? { ...word, size, x, bottom: rules.top + y } : []
    })
    const authorTop = rules.top + page.block.height + AUTHOR_GAP
    const isSigned = author !== '' && placed.some(word => word.endsQuote)
    const seen = isSigned ? [...placed, authorPlace(author, authorTop, side, rules, width)] : placed
    // A sentence in two colours would look broken.
    const ink = inkOf(
      seen.map(text => behind(cells, text, rules)),
      isBright,
      rules,
    )
    return placed.flatMap(word => {
      const drawn = { ...word, ink }
      const span = { start: Math.max(word.spoken.start, shot.start), end: page.end }
      const lines = wordLines(drawn, span, index, rules)
      if (!word.endsQuote || !isSigned) return lines
      return [...lines, ...authorLines(author, drawn, { ...span, from }, authorTop, side, rules)]
    })
  })
}

function sideOf(shotIndex: number): CloudSide {
  return shotIndex % 2 === 0 ? 'left' : 'right'
}

function authorText(author = ''): string {
  const [name = ''] = author.replace(ASS_CODES, '').replace(LINE_BREAKS, ' ').split(',')
  return name.trim().toLowerCase()
}
