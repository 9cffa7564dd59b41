import { type ReadResult, unreadable } from '../core/parsed.ts'
import { milliseconds } from '../core/rounding.ts'
import { sumOf } from '../core/sums.ts'
import { SPOKEN_NUMBER_WORDS, spellingRuns } from './spoken-numbers.ts'
import { type HeardWord, parseWordTimings } from './word-timings.ts'

/** A run of the narration's words that were not heard, and the time they had. */
export type NarrationHole = { readonly from: number; readonly to: number; readonly words: readonly string[] }

export type AlignmentOptions = {
  /** Whose words are given: the narration's, unless told otherwise. */
  readonly spelling?: 'narration' | 'heard'
  /** Whether a hole's words are put among the others, as they are unless this refuses. */
  readonly fill?: (hole: NarrationHole) => boolean
}

type Alignment = { readonly words: readonly HeardWord[]; readonly holes: readonly NarrationHole[] }

/** What an alignment says of one word, in the order of the narration. */
type Step = HeardStep | { readonly kind: 'missing'; readonly word: string }
type HeardStep = {
  /** Extra words were heard, but are not in the narration. */
  readonly kind: 'heard' | 'extra'
  readonly word: string
  readonly heard: HeardWord
  /** Whether what was heard is like what is written. */
  readonly alike: boolean
}

const MUST_BE_HEARD = 0.6
const SECONDS_PER_LETTER = 0.08
const NOISE_SHORTER_THAN = 0.04
const FILLERS = new Set(['um', 'uh', 'umm', 'uhh', 'hmm', 'mm', 'mhm', 'ah', 'er', 'erm'])

const GAP = -1
const RUN_SCORE = 3
const DIFFERENT = 0
const ALIKE = 1
const SAME = 2
const MATCH_SCORES = { [DIFFERENT]: -2, [ALIKE]: 2, [SAME]: 3 } as const
const LIKE_FROM_LETTERS = 4

const AFTER_DASH = /(?<=[-\u2010\u2013\u2014])(?=[^-\u2010\u2013\u2014])/u
const NOT_COMPARED = /[^\p{L}\p{N}]+/gu

/** The words of a narration as they are written; a dash ends a word. */
export function narrationWords(narration: string): readonly string[] {
  return narration
    .split(/\s+/)
    .flatMap(piece => piece.split(AFTER_DASH))
    .filter(word => compared(word) !== '')
}

/** Puts the times of the heard words on the words of the narration, and finds those that were not heard. */
export function alignToNarration(
  heard: readonly HeardWord[],
  narration: string,
  voiceSeconds: number,
  { spelling = 'narration', fill = () => true }: AlignmentOptions = {},
): ReadResult<Alignment> {
  const written = narrationWords(narration)
  if (written.length === 0) return unreadable('The narration has no words to line the transcript up with.')
  const steps = bestPath(written, heard)
  const matched = steps.filter(step => step.kind === 'heard' && step.alike).length
  const share = matched / written.length
  if (share < MUST_BE_HEARD)
    return unreadable(
      `Only ${matched} of the narration's ${written.length} words are in the transcript (${Math.round(share * 100)}%, at least ${MUST_BE_HEARD * 100}% are needed): the voice does not say this narration.`,
    )
  const kept = spelling === 'narration' ? withoutExtras(withFalseStarts(steps)) : withoutNoise(steps)
  const { words, holes } = timed(kept, voiceSeconds, spelling, fill)
  const checked = parseWordTimings(words)
  return checked.ok ? { ok: true, value: { words: checked.value, holes } } : checked
}

export function alignWordsToNarration(
  heard: readonly HeardWord[],
  narration: string,
  voiceSeconds: number,
  options?: AlignmentOptions,
): ReadResult<readonly HeardWord[]> {
  const aligned = alignToNarration(heard, narration, voiceSeconds, options)
  return aligned.ok ? { ok: true, value: aligned.value.words } : aligned
}

export function narrationHoles(
  heard: readonly HeardWord[],
  narration: string,
  voiceSeconds: number,
): readonly NarrationHole[] {
  const aligned = alignToNarration(heard, narration, voiceSeconds)
  return aligned.ok ? aligned.value.holes : []
}

/** Whether a Post's word timings would come out otherwise if they were lined up with its narration again. */
export function wordTimingsWouldChange(timings: readonly HeardWord[], narration: string): boolean {
  const aligned = alignWordsToNarration(timings, narration, timings.at(-1)?.end ?? 0)
  if (!aligned.ok || timings.length === 0) return false
  return (
    aligned.value.length !== timings.length ||
    aligned.value.some(({ word, start, end }, index) => {
      const before = timings[index]
      return word !== before?.word || start !== before.start || end !== before.end
    })
  )
}

/** A word as it is compared: its letters and digits alone, in small letters. */
function compared(word: string): string {
  return word.toLowerCase().replace(NOT_COMPARED, '')
}

/** How alike two words are, both as they are compared. */
function likeness(written: string, heard: string): typeof DIFFERENT | typeof ALIKE | typeof SAME {
  if (written === heard) return SAME
  if (/[0-9]/.test(written) && (/^[0-9]+$/.test(heard) || SPOKEN_NUMBER_WORDS.has(heard))) return ALIKE
  const long = written.length >= LIKE_FROM_LETTERS && heard.length >= LIKE_FROM_LETTERS
  return long && isOneEditApart(written, heard) ? ALIKE : DIFFERENT
}

/** Whether one letter put in, left out or changed makes one text of the other. */
function isOneEditApart(one: string, other: string): boolean {
  const [short, long] = one.length <= other.length ? [one, other] : [other, one]
  if (long.length - short.length > 1) return false
  let same = 0
  while (same < short.length && short[same] === long[same]) same++
  return short.slice(same + (short.length === long.length ? 1 : 0)) === long.slice(same + 1)
}

/** Lines two lists of words up so that the most of them agree. */
function bestPath(written: readonly string[], heard: readonly HeardWord[]): readonly Step[] {
  const { score, match, runs } = scoreTable(written, heard)
  const steps: Step[] = []
  let i = written.length
  let j = heard.length
  while (i > 0 || j > 0) {
    const word = written[i - 1]
    const last = heard[j - 1]
    const run = runs(i, j).find(length => score(i, j) === score(i - 1, j - length) + RUN_SCORE)
    if (word !== undefined && run !== undefined) {
      steps.push({ kind: 'heard', word, heard: joined(heard.slice(j - run, j)), alike: true })
      i -= 1
      j -= run
    } else if (word !== undefined && last && score(i, j) === score(i - 1, j - 1) + match(i, j)) {
      steps.push({ kind: 'heard', word, heard: last, alike: match(i, j) > 0 })
      i -= 1
      j -= 1
    } else if (word !== undefined && (!last || score(i, j) === score(i - 1, j) + GAP)) {
      steps.push({ kind: 'missing', word })
      i -= 1
    } else {
      if (last) steps.push({ kind: 'extra', word: last.word, heard: last, alike: false })
      j -= 1
    }
  }
  return steps.reverse()
}

/** How well the first `i` written words and the first `j` heard ones agree at best, for every two such beginnings. */
function scoreTable(written: readonly string[], heard: readonly HeardWord[]) {
  const a = written.map(compared)
  const b = heard.map(({ word }) => compared(word))
  const spelled = written.map(word => spellingRuns(word, b))
  const width = b.length + 1
  const scores = new Int32Array((a.length + 1) * width)
  const score = (i: number, j: number) => scores[i * width + j] ?? 0
  const match = (i: number, j: number) => MATCH_SCORES[likeness(a[i - 1] ?? '', b[j - 1] ?? '')]
  const runs = (i: number, j: number) => spelled[i - 1]?.[j] ?? []

  for (let j = 1; j < width; j++) scores[j] = j * GAP
  for (let i = 1; i <= a.length; i++) {
    scores[i * width] = i * GAP
    for (let j = 1; j < width; j++) {
      let best = Math.max(score(i - 1, j - 1) + match(i, j), score(i - 1, j) + GAP, score(i, j - 1) + GAP)
      for (const length of runs(i, j)) best = Math.max(best, score(i - 1, j - length) + RUN_SCORE)
      scores[i * width + j] = best
    }
  }
  return { score, match, runs }
}

function joined(words: readonly HeardWord[]): HeardWord {
  const text = words.map(({ word }) => word).join(' ')
  return { word: text, start: words[0]?.start ?? 0, end: words.at(-1)?.end ?? 0 }
}

/** "To... today" starts today at its false start. */
function withFalseStarts(steps: readonly Step[]): readonly Step[] {
  return steps.map((step, index) => {
    const before = steps[index - 1]
    if (step.kind !== 'heard' || !step.alike || before?.kind !== 'extra') return step
    const begun = compared(before.word)
    return begun !== '' && compared(step.word).startsWith(begun) && before.heard.start < step.heard.start
      ? { ...step, heard: { ...step.heard, start: before.heard.start } }
      : step
  })
}

function withoutExtras(steps: readonly Step[]): readonly Step[] {
  return steps.filter(({ kind }) => kind !== 'extra')
}

function withoutNoise(steps: readonly Step[]): readonly Step[] {
  return steps.filter(
    step =>
      step.kind !== 'extra' ||
      (!FILLERS.has(compared(step.word)) && step.heard.end - step.heard.start >= NOISE_SHORTER_THAN),
  )
}

/** Gives every word its time, and those that were not heard the time between the others. */
function timed(
  steps: readonly Step[],
  voiceSeconds: number,
  spelling: 'narration' | 'heard',
  fill: (hole: NarrationHole) => boolean,
): Alignment {
  const words: HeardWord[] = []
  const holes: NarrationHole[] = []
  let missing: string[] = []

  const closeHole = (after: number | undefined) => {
    if (missing.length === 0) return
    const span = holeSpan(missing, words.at(-1)?.end, after, voiceSeconds)
    const hole = { from: milliseconds(span.from), to: milliseconds(span.to), words: missing }
    holes.push(hole)
    if (fill(hole)) words.push(...spread(missing, span.from, span.to))
    missing = []
  }

  for (const step of steps) {
    if (step.kind === 'missing') {
      missing.push(step.word)
      continue
    }
    const { start, end, word } = step.heard
    closeHole(start)
    words.push({ word: spelling === 'narration' ? step.word : word, start, end })
  }
  closeHole(undefined)
  return { words, holes }
}

function holeSpan(
  missing: readonly string[],
  before: number | undefined,
  after: number | undefined,
  voiceSeconds: number,
): { readonly from: number; readonly to: number } {
  const pace = sumOf(missing.map(weightOf)) * SECONDS_PER_LETTER
  const from =
    before === undefined
      ? Math.max(0, (after ?? voiceSeconds) - pace)
      : Math.min(before, after ?? Number.POSITIVE_INFINITY)
  return { from, to: Math.max(from, after ?? Math.min(voiceSeconds, from + pace)) }
}

/** Shares a stretch of time among words by their letters. */
function spread(missing: readonly string[], from: number, to: number): readonly HeardWord[] {
  const total = sumOf(missing.map(weightOf))
  let start = from
  return missing.map((word, index) => {
    const end = index === missing.length - 1 ? to : start + ((to - from) * weightOf(word)) / total
    const timing = { word, start: milliseconds(start), end: milliseconds(end) }
    start = end
    return timing
  })
}

function weightOf(word: string): number {
  return Math.max(1, compared(word).length)
}
