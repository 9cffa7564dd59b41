/*
 * Reads the two things that the timing of lyrics passes on as plain data: the settings of its step
 * and the file of timed lines that it writes. Settings are checked in full, with one list
 * gathering the problems. Timed lines are read in order, and the start of the last good word is
 * carried from line to line so that time never goes back. A line's own start and end are worked
 * out from its words, whatever the file says.
 */
import {
  fieldsOf,
  isBoolean,
  isNumber,
  isPositive,
  isPositiveShare,
  isString,
  isTextList,
  isWholePositive,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { type Read, readable, readerOf } from '../../core/shape.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'
import type { TimeStretch } from '../../timings/time-stretches.ts'
import { readTranscriber, type TranscriberSettings } from '../../timings/transcriber.ts'
import type { LyricLine } from './lyrics.ts'

/** The built-in step that times a song's lyrics. */
export const ALIGN_LYRICS_ACTION = 'align_lyrics'

/** The share of a song's words that have to be heard, unless a step asks for another. */
export const HEARD_AT_LEAST = 0.4

/** A lyric word on the song's clock; one that was not heard has the time between its neighbours. */
const readWord = readerOf({ word: isString, start: isNumber, end: isNumber, heard: isBoolean })
/**
 * The type comes from the reader, so the check and the type change together.
 */
export type TimedLyricWord = Read<typeof readWord>

/**
 * `start` and `end` come from `spanOfWords`, and `words` holds at least one word when `readLine`
 * made the line.
 */
export type TimedLyricLine = LyricLine & {
  readonly start: number
  readonly end: number
  readonly words: readonly TimedLyricWord[]
}

/** Heard singing of the lyrics' words that the lyrics do not list. */
const readRun = readerOf({ words: isString, start: isNumber, end: isNumber })
export type UnlistedRun = Read<typeof readRun>

/** When a song's lyrics are sung. */
export type LyricTimings = {
  /** The song's length. */
  readonly seconds: number
  /** The share of the words that were heard. */
  readonly heard: number
  /** In the order in which they are sung. */
  readonly lines: readonly TimedLyricLine[]
  /**
   * Left out, not empty, when there is no readable run.
   */
  readonly unlisted?: readonly UnlistedRun[]
}

type AlignLyricsStep = TranscriberSettings & { readonly heardAtLeast: number }

const SETTINGS = ['model', 'language', 'heardAtLeast']
/**
 * Keeps the report short for a file that is damaged throughout.
 */
const MAX_PROBLEMS = 5

export function parseAlignLyricsStep({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<AlignLyricsStep> {
  const settings = fieldsOf(written)
  // The default stands in for an absent value alone; a written 0 or `null` goes on to the check.
  const { action, heardAtLeast = HEARD_AT_LEAST } = settings
  const problems: string[] = []
  if (action !== ALIGN_LYRICS_ACTION) {
    problems.push(
      `needs settings.action "align_lyrics", the action that puts the lyrics on the song (it has ${jsonText(action)}).`,
    )
  }
  // Adds its own problems to the same list, so they land between those of the action and those of
  // `heardAtLeast`.
  const transcriber = readTranscriber(settings, 'settings', problems)
  const isHeard = isPositiveShare(heardAtLeast)
  if (!isHeard) {
    problems.push(
      `has settings.heardAtLeast ${jsonText(heardAtLeast)}, which is not a share of the words above 0 and up to 1.`,
    )
  }
  for (const name of otherSettings(settings, ['action', ...SETTINGS])) {
    problems.push(
      `has the setting "${name}", which putting the lyrics on the song does not take (only ${SETTINGS.join(', ')}).`,
    )
  }
  // The count is all that is checked; which file is the song and which the lyrics rests on their
  // order.
  if (reads.length !== 2) {
    problems.push(`reads exactly two files, the song and then the lyrics, and it reads ${reads.length}.`)
  }
  // The first two tests tell the type checker that the values are usable; the length of the list
  // also covers the action, the unknown settings and the reads.
  return transcriber && isHeard && problems.length === 0
    ? { ok: true, value: { ...transcriber, heardAtLeast } }
    : { ok: false, problems }
}

/** Reads the file that the timing of the lyrics wrote. */
export function parseAlignedLyrics(value: unknown): ReadResult<LyricTimings> {
  const { seconds, lines: written, heard, unlisted } = fieldsOf(value)
  // The song's length comes first because the end of each word is measured against it.
  if (!isPositive(seconds) || !Array.isArray(written) || written.length === 0) {
    return unreadable('The lyric timings are not { seconds, lines } with at least one line.')
  }
  const problems: string[] = []
  const lines: TimedLyricLine[] = []
  let earliest = 0
  for (const [index, entry] of written.entries()) {
    const line = readLine(entry, index + 1, { earliest, seconds }, problems)
    if (line) lines.push(line)
    // The start is carried on, not the end, so sung words may overlap. A refused line leaves the
    // mark where it was, and the next line is compared with the last good one.
    earliest = line?.words.at(-1)?.start ?? earliest
    if (problems.length >= MAX_PROBLEMS) break
  }
  if (problems.length > 0) return { ok: false, problems: problems.slice(0, MAX_PROBLEMS) }
  // Runs that do not have the right shape are dropped without a problem, unlike lines, which make
  // the whole file unreadable.
  const runs = Array.isArray(unlisted) ? readable(unlisted, readRun) : []
  return {
    ok: true,
    value: {
      seconds,
      heard: isNumber(heard) ? heard : 0,
      lines,
      ...(runs.length > 0 && { unlisted: runs }),
    },
  }
}

/** When the first of a line's words starts and the last one ends. */
export function spanOfWords(words: readonly Pick<TimedLyricWord, 'start' | 'end'>[]): TimeStretch {
  // The first word has the earliest start when starts never go back, but an earlier word may end
  // last: 1 to 5 and 2 to 3 give 1 to 5. No words give 0 to 0.
  return {
    start: words[0]?.start ?? 0,
    end: words.reduce((latest, { end }) => Math.max(latest, end), 0),
  }
}

function readLine(
  entry: unknown,
  place: number,
  within: { readonly earliest: number; readonly seconds: number },
  problems: string[],
): TimedLyricLine | undefined {
  const { n, text, words: written, section, part, instrumentalBefore } = fieldsOf(entry)
  // `n` has to equal the line's place counted from 1, so a skipped, repeated or moved line is
  // refused.
  if (n !== place || typeof text !== 'string' || !Array.isArray(written) || written.length === 0) {
    problems.push(`Line ${place} is not { n: ${place}, text, words } with at least one word.`)
    return undefined
  }
  const words: TimedLyricWord[] = []
  for (const word of written) {
    const read = readWord(word)
    // The first word is held against the line before, and later ones against the word before them.
    const problem = read
      ? wordProblem(place, read, words.at(-1)?.start ?? within.earliest, within.seconds)
      : `Line ${place} has a word that is not { word, start, end, heard }.`
    if (problem !== undefined) problems.push(problem)
    // Stops at the first bad word, so a line adds one problem at most.
    if (!read || problem !== undefined) return undefined
    words.push(read)
  }
  // Optional fields that are absent or unusable get no key at all, instead of a key with
  // `undefined`.
  return {
    n,
    ...(typeof section === 'string' && { section }),
    ...(isWholePositive(part) && { part }),
    ...(isTextList(instrumentalBefore) && instrumentalBefore.length > 0 && { instrumentalBefore }),
    text,
    ...spanOfWords(words),
    words,
  }
}

function wordProblem(
  place: number,
  { word, start, end }: TimedLyricWord,
  earliest: number,
  seconds: number,
): string | undefined {
  // Equal times pass: a word may start together with the one before, last no time, or end exactly
  // with the song. With the mark at 5, a word at 4 is refused.
  return start < earliest || end < start || end > seconds
    ? `Line ${place}'s word ${jsonText(word)} is at ${start} to ${end} s, which goes back in time or past the song's end at ${seconds} s.`
    : undefined
}
