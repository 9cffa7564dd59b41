import { isNumber, isRecord, isString, type ReadResult, unreadable } from '../core/parsed.ts'
import { milliseconds } from '../core/rounding.ts'
import { optional, type Read, readerOf } from '../core/shape.ts'

/** A spoken word; it may hold spaces where several heard words make one written number. */
export const readHeardWord = readerOf({
  word: isString,
  start: isNumber,
  end: isNumber,
  /** Of a song's lyrics: which of their lines it is in. */
  line: optional(isNumber),
})
export type HeardWord = Read<typeof readHeardWord>

const MAX_PROBLEMS = 5
const WORDS_MAY_RUN_PAST_VOICE_BY = 0.25
const WORDS_MAY_STOP_BEFORE_VOICE_ENDS_BY = 3
/** The share of a voice without a narration that may follow its last word. */
const OWN_RECORDING_MAY_END_QUIET_FOR = 0.25
const SPACE_IN_WORD = /(?<=[\p{L}\p{N}][-\u2010\u2013\u2014]) (?=[\p{L}\p{N}])/gu

/** Words as one text. "Well-" and "known" are timed by themselves, but are read as "well-known". */
export function spokenText(words: readonly HeardWord[]): string {
  return words
    .map(({ word }) => word)
    .join(' ')
    .replace(SPACE_IN_WORD, '')
}

export function parseWordTimings(value: unknown): ReadResult<readonly HeardWord[]> {
  if (!Array.isArray(value)) return unreadable('The word timings are not a list of words.')
  const words: HeardWord[] = []
  const problems: string[] = []
  for (const [index, entry] of value.entries()) {
    const word = readHeardWord(entry)
    const problem = wordProblem(word, words.at(-1))
    if (word && !problem) words.push(word)
    else if (problems.push(`Word ${index + 1} ${problem}`) === MAX_PROBLEMS) break
  }
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: words }
}

/** Reads the transcriber's word list. The Checks take an empty one, and put it in time order. */
export function readTranscript(transcript: unknown, forChecks = false): ReadResult<readonly HeardWord[]> {
  if (!Array.isArray(transcript)) return unreadable('The transcript is not a list of words.')
  const entries = transcript.filter(entry => !isBlank(entry))
  if (entries.length === 0 && !forChecks)
    return unreadable('The transcript has no words in it, so there is nothing to time the captions by.')
  const words = entries.map(readTranscriptWord)
  return parseWordTimings(forChecks && words.every(word => word !== undefined) ? inTimeOrder(words) : words)
}

/** Holds the last word against the voice's length: a voice ends soon after its last word. */
export function checkWordsFitVoice(
  words: readonly HeardWord[],
  voiceSeconds: number,
  narrated = true,
): ReadResult<readonly HeardWord[]> {
  const end = words.at(-1)?.end
  if (end === undefined) return unreadable('There are no words to compare with the voice.')
  if (end > voiceSeconds + WORDS_MAY_RUN_PAST_VOICE_BY)
    return unreadable(
      `The last word ends at ${hundredths(end)} but the voice ends at ${hundredths(voiceSeconds)}: these words are not of this voice.`,
    )
  const quietEnd = Math.max(
    WORDS_MAY_STOP_BEFORE_VOICE_ENDS_BY,
    narrated ? 0 : voiceSeconds * OWN_RECORDING_MAY_END_QUIET_FOR,
  )
  if (end < voiceSeconds - quietEnd)
    return unreadable(
      `The words stop at ${hundredths(end)} but the voice runs to ${hundredths(voiceSeconds)}: the transcript is missing the end of the narration.`,
    )
  return { ok: true, value: words }
}

function wordProblem(read: HeardWord | undefined, before: HeardWord | undefined): string | undefined {
  if (!read) return 'is not { "word": text, "start": seconds, "end": seconds }.'
  const { start, end } = read
  const word = JSON.stringify(read.word)
  if (end < start) return `(${word}) ends at ${end} s, before it starts at ${start} s.`
  if (start < 0) return `(${word}) starts at ${start} s, before the voice does.`
  return before && start < before.start
    ? `(${word}) starts at ${start} s, before the word before it.`
    : undefined
}

function isBlank(entry: unknown): boolean {
  return isRecord(entry) && typeof entry.text === 'string' && entry.text.trim() === ''
}

function readTranscriptWord(entry: unknown): HeardWord | undefined {
  if (!isRecord(entry)) return undefined
  const { text, start, end } = entry
  return typeof text === 'string' && isNumber(start) && isNumber(end)
    ? { word: text.trim(), start: milliseconds(start), end: milliseconds(end) }
    : undefined
}

function inTimeOrder(words: readonly HeardWord[]): readonly HeardWord[] {
  let from = 0
  return words.map(({ word, start, end }) => {
    from = Math.max(from, start)
    return { word, start: from, end: Math.max(from, end) }
  })
}

/** Seconds as a sentence says them. */
export function hundredths(seconds: number): string {
  return `${Math.round(seconds * 100) / 100} s`
}
