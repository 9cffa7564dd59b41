import { StringDecoder } from 'node:string_decoder'
import {
  fieldsOf,
  isNotNegative,
  isString,
  isWholePositive,
  parsedJson,
} from '@vellora/records/core/parsed.ts'
import type { SentenceHearing } from '@vellora/records/steps/tools/spoken-sentence.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'

/** One recording of a sentence: where it lies on a listening track, in seconds. */
export type ChatterboxTake = {
  readonly file: string
  readonly from: number
  readonly to: number
  readonly heard?: SentenceHearing
}

type Sentence = {
  /** Its place in the whole script, from 1. */
  readonly number: number
  readonly text: string
  /** The seconds of breath after it. */
  readonly breath: number
}

export type ChatterboxPiece = Sentence & { readonly takes: readonly [ChatterboxTake, ...ChatterboxTake[]] }

export type SpokenPiece = Sentence & Pick<ChatterboxTake, 'from' | 'to'>

export type ProgressLine = { readonly line: number; readonly of: number; readonly piece?: SpokenPiece }

/** How far outside a take the middle of a heard word may lie. */
const WORD_WINDOW_SECONDS = 0.5
const CUT_THRESHOLD_SECONDS = 0.005

/** Makes a reader of Chatterbox's output, whose lines may arrive in pieces. */
export function progressLines(onLine: (line: ProgressLine) => void): (output: Buffer) => void {
  const decoder = new StringDecoder('utf8')
  let rest = ''
  return output => {
    const lines = (rest + decoder.write(output)).split(/\r?\n/)
    rest = lines.pop() ?? ''
    for (const progress of lines.map(readProgressLine)) if (progress) onLine(progress)
  }
}

/** A clean take first, then the most words heard, then the fewest of its own; the earlier of equals. */
export function bestTake({ takes }: ChatterboxPiece): ChatterboxTake {
  return takes.reduce((best, take) => (isBetter(take, best) ? take : best))
}

/** The words heard within a take, timed from its start. */
export function wordsWithin({ from, to }: SpokenPiece, words: readonly HeardWord[]): readonly HeardWord[] {
  return words
    .filter(({ start, end }) => {
      const middle = (start + end) / 2
      return middle >= from - WORD_WINDOW_SECONDS && middle < to + WORD_WINDOW_SECONDS
    })
    .map(({ word, start, end }) => ({ word, start: Math.max(0, start - from), end: Math.max(0, end - from) }))
}

/** What goes into the voice of a piece: its best take, up to where its sentence ends. */
export function keptPart(piece: ChatterboxPiece) {
  const { file, from, to, heard } = bestTake(piece)
  return { file, from, to: Math.min(to, from + (heard?.keep ?? Infinity)), breath: piece.breath }
}

export function speakingAgainLine(unclear: readonly ChatterboxPiece[], seed: number): string {
  const parts = unclear.map(piece => {
    const { heard } = bestTake(piece)
    const end = heard?.keep === undefined ? ', its end not heard' : ''
    return `part ${piece.number}${heard ? ` (${hearingWords(heard)}${end})` : ''}`
  })
  const them = unclear.length === 1 ? 'it' : 'them'
  return `Chatterbox's voice did not say its sentence in ${parts.join(', ')}, so Chatterbox says ${them} again (seed ${seed}).`
}

/** What was cut and which takes were kept, for the log. */
export function keptLines(pieces: readonly ChatterboxPiece[]): readonly string[] {
  const cutOf = (piece: ChatterboxPiece) => bestTake(piece).to - keptPart(piece).to
  const cut = pieces.filter(piece => cutOf(piece) > CUT_THRESHOLD_SECONDS).map(({ number }) => number)
  const seconds = pieces.reduce((sum, piece) => sum + cutOf(piece), 0).toFixed(2)
  const cutLine = `Chatterbox's voice went on after its sentence in ${cut.length} of ${pieces.length} parts (${cut.join(', ')}); the ${seconds} s it went on for were cut.`
  return [
    ...(cut.length > 0 ? [cutLine] : []),
    ...pieces.filter(({ takes }) => takes.length > 1).map(takeLine),
  ]
}

function takeLine(piece: ChatterboxPiece): string {
  const take = bestTake(piece)
  const { heard } = take
  const unclean = heard?.clean === false ? ' (none of the takes said only its sentence)' : ''
  const how = heard ? `, ${hearingWords(heard)}${unclean}` : ''
  return `Chatterbox's part ${piece.number}: take ${piece.takes.indexOf(take) + 1} of ${piece.takes.length} kept${how}.`
}

function hearingWords({ heard, words, extras }: SentenceHearing): string {
  return `${heard} of its ${words} words heard, ${extras} of its own`
}

function isBetter({ heard: one }: ChatterboxTake, { heard: other }: ChatterboxTake): boolean {
  if (!one || !other) return one !== undefined
  return (Number(one.clean) - Number(other.clean) || one.heard - other.heard || other.extras - one.extras) > 0
}

function readProgressLine(json: string): ProgressLine | undefined {
  const { line, of, piece: number, text, breath, from, to } = fieldsOf(parsedJson(json))
  if (typeof line !== 'number' || !Number.isInteger(line) || !isWholePositive(of)) return undefined
  const isPlaced = isNotNegative(from) && isNotNegative(to) && to >= from
  const isPiece = isPlaced && isWholePositive(number) && isString(text) && isNotNegative(breath)
  return { line, of, ...(isPiece && { piece: { number, text, breath, from, to } }) }
}
