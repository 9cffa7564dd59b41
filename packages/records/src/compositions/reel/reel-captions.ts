import { clamp } from '../../core/clamp.ts'
import { roundHalfEven } from '../../core/rounding.ts'
import type { SafeArea } from '../../text-style/safe-area.ts'
import { type HeardWord, spokenText } from '../../timings/word-timings.ts'

/** What a caption is fitted by, all in pixels. */
export type CaptionRules = {
  /** The frame's height. */
  readonly height: number
  readonly safe: SafeArea
  readonly size: number
  /** The line height at that size. */
  readonly line: number
  /** What is added between two letters. */
  readonly tracking: number
}

/** A text's width in the caption font at a whole pixel size, without tracking. */
export type TextWidth = (text: string, size: number) => number

export type SentenceCaption = { readonly start: number; readonly end: number; readonly text: string }

/** A caption as it is drawn: one line or two, their type, and where their box lies. */
export type ReelCaptionBox = {
  readonly lines: readonly string[]
  readonly size: number
  readonly line: number
  readonly x: number
  readonly top: number
  readonly w: number
  readonly h: number
}

const ONE_LINE_SHARE = 0.82
const SMALLEST_SIZE = 32
const SHRINK_BY = 4
const CAPTION_PADDING = 6
const LINGER_SECONDS = 1.2
const CLAUSE_BONUS = 40
const FEWEST_WORDS_TO_CUT = 4

const PAUSE_MARK = /^[.…\s]*$/
const SENTENCE_END = /[.!?…][”"’')\]]*$/
const CLAUSE_END = /[,;:]$/
/** Between two words, and where none of these fits, after a dash within one. */
const LINE_BREAKS = [/ /g, /(?<=[\p{L}\p{N}][-\u2010\u2013\u2014])(?=[\p{L}\p{N}])/gu]

/** Fits a caption into its frame, its middle at a share of the frame's height. */
export function captionBox(
  text: string,
  captionY: number,
  rules: CaptionRules,
  width: TextWidth,
): ReelCaptionBox {
  const { lines, size } = fittedLines(text, rules, width)
  const { safe } = rules
  const line = roundHalfEven((rules.line * size) / rules.size)
  const w = Math.ceil(Math.max(...lines.map(each => lineWidth(each, size, rules, width)))) + CAPTION_PADDING
  const h = line * lines.length
  const top = clamp(captionY * rules.height - h / 2, safe.top, safe.bottom - h)
  return {
    lines,
    size,
    line,
    x: roundHalfEven((safe.left + safe.right) / 2 - w / 2),
    top: roundHalfEven(top),
    w,
    h,
  }
}

/** Cuts a narration into its captions; the last one stays until the Reel ends. */
export function sentenceCaptions(
  words: readonly HeardWord[],
  endSeconds: number,
  rules: CaptionRules,
  width: TextWidth,
): readonly SentenceCaption[] {
  const chunks = sentencesOf(words).flatMap(sentence => chunksOf(sentence, rules, width))
  return chunks.map((chunk, index) => {
    const wordsEnd = chunk.at(-1)?.end ?? 0
    const next = chunks[index + 1]?.[0]
    const end = next ? Math.min(next.start, wordsEnd + LINGER_SECONDS) : endSeconds
    return {
      start: chunk[0]?.start ?? 0,
      end: Math.max(end, wordsEnd),
      text: withoutPauses(spokenText(chunk)),
    }
  })
}

function fittedLines(text: string, rules: CaptionRules, width: TextWidth) {
  for (let size = rules.size; ; size -= SHRINK_BY) {
    const lines = wrapCaption(text, size, rules, width)
    if (lines) return { lines, size }
    if (!(size > SMALLEST_SIZE))
      throw new Error(`The caption does not fit in two lines: ${JSON.stringify(text)}.`)
  }
}

function lineWidth(text: string, size: number, { tracking }: CaptionRules, width: TextWidth): number {
  return width(text, size) + tracking * Math.max(0, [...text].length - 1)
}

/** One line, or the two that are the most alike; `undefined` when the text fits neither way. */
function wrapCaption(
  text: string,
  size: number,
  rules: CaptionRules,
  width: TextWidth,
): readonly string[] | undefined {
  const room = rules.safe.right - rules.safe.left
  if (lineWidth(text, size, rules, width) <= room * ONE_LINE_SHARE) return [text]
  const spaced = text.trim().replace(/\s+/g, ' ')
  for (const lineBreak of LINE_BREAKS) {
    const lines = evenestLines(spaced, lineBreak, size, rules, width)
    if (lines) return lines
  }
  return undefined
}

function evenestLines(
  spaced: string,
  lineBreak: RegExp,
  size: number,
  rules: CaptionRules,
  width: TextWidth,
): readonly string[] | undefined {
  const room = rules.safe.right - rules.safe.left
  let best: { readonly lines: readonly string[]; readonly score: number } | undefined
  for (const { index } of spaced.matchAll(lineBreak)) {
    const first = spaced.slice(0, index)
    const second = spaced.slice(index).trimStart()
    const firstWidth = lineWidth(first, size, rules, width)
    if (firstWidth > room) break
    const secondWidth = lineWidth(second, size, rules, width)
    if (secondWidth > room) continue
    const score = Math.abs(firstWidth - secondWidth) - (CLAUSE_END.test(first) ? CLAUSE_BONUS : 0)
    if (!best || score < best.score) best = { lines: [first, second], score }
  }
  return best?.lines
}

function sentencesOf(words: readonly HeardWord[]): readonly (readonly HeardWord[])[] {
  const sentences: HeardWord[][] = []
  let sentence: HeardWord[] = []
  for (const { word, start, end } of words) {
    if (PAUSE_MARK.test(word)) continue
    const text = word.trim()
    if (sentence.length === 0) sentences.push(sentence)
    sentence.push({ word: text, start, end })
    if (SENTENCE_END.test(text)) sentence = []
  }
  return sentences
}

/** Cuts a sentence until each piece fits on two lines at the full size, or is too short to cut. */
function chunksOf(
  words: readonly HeardWord[],
  rules: CaptionRules,
  width: TextWidth,
): readonly (readonly HeardWord[])[] {
  if (words.length < FEWEST_WORDS_TO_CUT || wrapCaption(spokenText(words), rules.size, rules, width))
    return [words]
  const cut = middleCut(words)
  return [...chunksOf(words.slice(0, cut), rules, width), ...chunksOf(words.slice(cut), rules, width)]
}

/** How many words come before the cut: up to the clause end nearest the middle, else half of them. */
function middleCut(words: readonly HeardWord[]): number {
  const half = words.length / 2
  let cut: number | undefined
  for (const [index, { word }] of words.slice(0, -1).entries()) {
    if (!CLAUSE_END.test(word)) continue
    if (cut === undefined || Math.abs(index + 1 - half) < Math.abs(cut - half)) cut = index + 1
  }
  return cut ?? Math.floor(half)
}

/** A text with a space in place of every three full stops. */
function withoutPauses(text: string): string {
  return text
    .split('...')
    .map(part => part.trim())
    .join(' ')
    .trim()
}
