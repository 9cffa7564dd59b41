import { roundHalfEven } from '../../core/rounding.ts'
import { lyricDirection, writtenDirection } from '../../text-style/reading-direction.ts'
import { type WordCloudRules, wordRoom } from './word-cloud-rules.ts'
import type { WordCloudFont } from './word-cloud-widths.ts'

/** A word to lay out, as large as its role says. */
export type CloudToken = { readonly text: string; readonly role: number; readonly font: WordCloudFont }

/** Words as they are laid out, in whole pixels: each one's centre, and its bottom from the block's top down. */
export type CloudBlock = {
  readonly placed: readonly { readonly size: number; readonly x: number; readonly y: number }[]
  readonly height: number
}

export type TextMeasure = (font: WordCloudFont, text: string, size: number, tracking: number) => number

export type CloudSide = 'left' | 'right'

type Direction = ReturnType<typeof lyricDirection>
type SizedWord = {
  readonly size: number
  readonly width: number
  readonly gap: number
  readonly isLow: boolean
  readonly direction: Direction
}

const FIRST_BASE = 170
const SHRINK_BASE = 0.92
const LEAST_BASE = 40
const WORD_GAP = 0.12
/** Letters that reach below their line, and how far. */
const LOW_LETTER = /[gjpqyךןףץק]/
const LOW_SHARE = 0.25

/** Lays words out as large as fits the height. */
export function fitBlock(
  tokens: readonly CloudToken[],
  side: CloudSide,
  rules: WordCloudRules,
  measure: TextMeasure,
): CloudBlock {
  for (let base = FIRST_BASE; ; base *= SHRINK_BASE) {
    const block = layout(tokens, base, side, rules, measure)
    if (block.height <= rules.maxHeight || base < LEAST_BASE) return block
  }
}

/** What is added between two letters, in em. Subtitles turn words that run from the right around when it is anything. */
export function trackingOf(text: string, { tracking }: Pick<WordCloudRules, 'tracking'>): number {
  return lyricDirection(text) === 'rtl' ? 0 : tracking
}

function layout(
  tokens: readonly CloudToken[],
  base: number,
  side: CloudSide,
  rules: WordCloudRules,
  measure: TextMeasure,
): CloudBlock {
  const lines = linesOf(
    tokens.map(token => sizedWord(token, base, rules, measure)),
    wordRoom(rules),
  )
  const direction = writtenDirection(tokens.map(({ text }) => text).join(' '))
  let y = roundHalfEven(rules.rise * largestOf(lines[0] ?? []))
  const placed = lines.flatMap((line, place) => {
    const largest = largestOf(line)
    const low = largestOf((lines[place - 1] ?? []).filter(({ isLow }) => isLow))
    y += roundHalfEven(rules.leading * largest + LOW_SHARE * Math.max(0, low - largest))
    return placeLine(line, direction, y, side, rules)
  })
  return { placed, height: lines.length > 0 ? y : 0 }
}

/** A word at its role's size, or smaller when it would not fit on a line by itself. */
function sizedWord(
  { text, role, font }: CloudToken,
  base: number,
  rules: WordCloudRules,
  measure: TextMeasure,
): SizedWord {
  const room = wordRoom(rules)
  const pad = 1 + rules.measurePad + (font.endsWith('italic') ? rules.italicPad : 0)
  const widthAt = (size: number) => measure(font, text, size, trackingOf(text, rules)) * pad
  const wanted = roundHalfEven(base * role)
  const wantedWidth = widthAt(wanted)
  const size = wantedWidth <= room ? wanted : Math.floor((wanted * room) / wantedWidth)
  const width = size === wanted ? wantedWidth : widthAt(size)
  return { size, width, gap: size * WORD_GAP, isLow: LOW_LETTER.test(text), direction: lyricDirection(text) }
}

function linesOf(words: readonly SizedWord[], room: number): readonly (readonly SizedWord[])[] {
  const lines: SizedWord[][] = []
  for (const word of words) {
    const line = lines.at(-1)
    if (line && lineWidth([...line, word]) <= room) line.push(word)
    else lines.push([word])
  }
  return lines
}

function placeLine(
  line: readonly SizedWord[],
  direction: Direction,
  y: number,
  side: CloudSide,
  { width, marginLeft, marginRight, edge }: WordCloudRules,
) {
  const gaps = line.slice(1).map(({ gap }) => gap)
  if (direction === 'rtl') gaps.reverse()
  const centres = new Map<SizedWord, number>()
  let x = side === 'left' ? marginLeft + edge : width - marginRight - edge - lineWidth(line)
  for (const [index, word] of fromLeft(line, direction).entries()) {
    centres.set(word, x + word.width / 2)
    x += word.width + (gaps[index] ?? 0)
  }
  return line.map(word => ({ size: word.size, x: roundHalfEven(centres.get(word) ?? 0), y }))
}

/** A line's words as they stand: those that read the other way than the block keep their own order. */
function fromLeft(line: readonly SizedWord[], direction: Direction): readonly SizedWord[] {
  const runs: SizedWord[][] = []
  for (const word of line) {
    const run = runs.at(-1)
    if (run?.[0]?.direction === word.direction) run.push(word)
    else runs.push([word])
  }
  for (const run of runs) if (run[0]?.direction === 'rtl') run.reverse()
  return (direction === 'rtl' ? runs.reverse() : runs).flat()
}

function lineWidth(line: readonly SizedWord[]): number {
  return line.reduce((sum, { width, gap }, index) => sum + width + (index > 0 ? gap : 0), 0)
}

function largestOf(line: readonly SizedWord[]): number {
  return Math.max(0, ...line.map(({ size }) => size))
}
