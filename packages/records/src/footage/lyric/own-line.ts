import {
  firstProblems,
  isNotBlank,
  isRecord,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { seedHash } from '../../core/post-random.ts'
import { type AddProblem, readFields, unwrap } from '../../core/read-fields.ts'
import { milliseconds } from '../../core/rounding.ts'
import { sumOf } from '../../core/sums.ts'
import type { ClipRules } from './lyric-parts.ts'
import { type LinePlan, MAX_PLAN_PROBLEMS, type PlannedLine, readAccent, readLineLook } from './lyric-plan.ts'
import { DESCRIPTION_MOST, readLyricPostWords } from './lyric-post-words.ts'
import { wordsOfLine } from './lyrics.ts'

/** Marks the AI step that writes a line of the Pipeline's own over a song. */
export const OWN_LINE_KIND = 'own_line'
/** What the `words` setting of the Sources step says then. */
export const OWN_WORDS = 'own'
export const OWN_LINE_LIMITS = { minLines: 1, maxLines: 3, maxChars: 70 } as const
export const OWN_LINE_CLIP: ClipRules = { minSeconds: 10, maxSeconds: 20 }
/** The longest that an own line's words take to arrive. */
export const WORDS_ARRIVE_SECONDS = 1.4

/** A stretch of a song. */
export type SongStretch = { readonly start: number; readonly seconds: number }

const LEAD_SECONDS = 0.5
const TAIL_SECONDS = 0.4
const STRETCHES_MOST = 3
const NOT_COMPARED = /[^\p{L}\p{N}'’]/gu

/** How long a Post with an own line lasts. */
export function ownLineSeconds({ minSeconds, maxSeconds }: ClipRules): number {
  return Math.round((minSeconds + maxSeconds) / 2)
}

/** The loudest stretches of a song that do not overlap, by its loudness each second. There is always one. */
export function loudestStretches(
  loudness: readonly number[],
  songSeconds: number,
  seconds: number,
  most = STRETCHES_MOST,
): readonly SongStretch[] {
  const window = Math.floor(seconds)
  const last = Math.min(loudness.length - window, Math.floor(songSeconds - seconds))
  const whole = [{ start: 0, seconds: milliseconds(Math.min(seconds, songSeconds)) }]
  if (songSeconds <= seconds || loudness.length < seconds) return whole
  const byLoudness = Array.from({ length: last + 1 }, (_, start) => ({
    start,
    sum: sumOf(loudness.slice(start, start + window)),
  })).toSorted((one, other) => other.sum - one.sum)
  const taken: SongStretch[] = []
  for (const { start } of byLoudness) {
    if (taken.length === most) break
    if (taken.every(other => Math.abs(other.start - start) >= seconds)) taken.push({ start, seconds })
  }
  return taken.length > 0 ? taken : whole
}

/** The stretch of a Post: always the same for a Post, and spread over them all for many. */
export function stretchFor(stretches: readonly SongStretch[], seed: string): SongStretch | undefined {
  return stretches[seedHash(seed) % stretches.length]
}

/** Reads the lines that the AI wrote and lays them, and a shop's cards after them, across the stretch. */
export function readOwnLinePlan(
  answer: unknown,
  stretch: SongStretch,
  { cards = [] }: { readonly cards?: readonly string[] } = {},
): ReadResult<LinePlan> {
  if (!isRecord(answer)) return unreadable('The answer is not an object.')
  const written: readonly unknown[] = Array.isArray(answer.lines) ? Array.from(answer.lines) : []
  const shown = cards.filter(isNotBlank)
  const seconds = milliseconds(stretch.seconds)
  const share = Math.max(0, seconds - LEAD_SECONDS - TAIL_SECONDS) / (written.length + shown.length)
  const read = readFields(addProblem => {
    const words = unwrap(readLyricPostWords(answer, descriptionProblem), addProblem)
    const accent = readAccent(answer.accent, addProblem)
    const { minLines, maxLines } = OWN_LINE_LIMITS
    if (written.length < minLines || written.length > maxLines) {
      addProblem(`Write ${minLines} to ${maxLines} lines (there are ${written.length}).`)
    }
    const lines = written.flatMap((line, index) => readOwnLine(line, index, share, addProblem) ?? [])
    return { words, accent, lines }
  })
  if (!read.ok) return firstProblems(read, MAX_PLAN_PROBLEMS)
  const { words, accent, lines } = read.value
  const cardLines = shown.map((card, index) =>
    timedLine(textWords(card), lines.length + index, share, { motion: 'slam', zone: 'lower', emphasis: [] }),
  )
  const all = [...lines, ...cardLines]
  const start = milliseconds(stretch.start)
  const end = milliseconds(stretch.start + seconds)
  return { ok: true, value: { ...words, accent, from: 1, to: all.length, start, end, seconds, lines: all } }
}

function descriptionProblem(description: unknown): string | undefined {
  return typeof description !== 'string' || description.trim().length > DESCRIPTION_MOST
    ? `The youtube_description is not text of at most ${DESCRIPTION_MOST} characters.`
    : undefined
}

function readOwnLine(
  value: unknown,
  index: number,
  share: number,
  addProblem: AddProblem,
): PlannedLine | undefined {
  const label = `Line ${index + 1}`
  if (!isRecord(value) || !isNotBlank(value.text)) return addProblem(`${label} has no text.`)
  const words = textWords(value.text)
  const { length } = words.join(' ')
  const { maxChars } = OWN_LINE_LIMITS
  if (length > maxChars) {
    addProblem(`${label} is ${length} characters; at most ${maxChars}, so it can be read while it is up.`)
  }
  const look = readLineLook(value, label, addProblem)
  const emphasis = Array.isArray(value.emphasis)
    ? value.emphasis.flatMap(entry => (typeof entry === 'string' ? textWords(entry) : []))
    : []
  const known = new Set(words.map(compared))
  const unknown = emphasis.filter(entry => !known.has(compared(entry)))
  if (unknown.length > 0) {
    addProblem(`${label} stresses ${unknown.map(jsonText).join(', ')}, which it does not have.`)
  }
  return look && timedLine(words, index, share, { ...look, emphasis })
}

/** A line at its place among those that share the stretch. Its words arrive one after another, or hit all at once. */
function timedLine(
  words: readonly string[],
  index: number,
  share: number,
  look: Pick<PlannedLine, 'motion' | 'zone' | 'emphasis'>,
): PlannedLine {
  const start = LEAD_SECONDS + index * share
  const arrive = Math.min(WORDS_ARRIVE_SECONDS, share / 3)
  const step = arrive / words.length
  const isAtOnce = look.motion === 'slam'
  return {
    n: index + 1,
    text: words.join(' '),
    ...look,
    start: milliseconds(start),
    end: milliseconds(start + share),
    words: words.map((word, place) => ({
      word,
      start: milliseconds(start + (isAtOnce ? 0 : place * step)),
      end: milliseconds(start + (isAtOnce ? arrive : (place + 1) * step)),
    })),
  }
}

function textWords(text: string): readonly string[] {
  return wordsOfLine({ text: text.replace(/\s+/g, ' ') })
}

function compared(word: string): string {
  return word.toLowerCase().replace(NOT_COMPARED, '')
}
