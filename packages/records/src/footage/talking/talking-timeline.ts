import { milliseconds } from '../../core/rounding.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import { TALKING_RULES, type TalkingPlan } from './talking.ts'

/** Seconds of the clip in which nothing is heard. A silence that lasts to the end ends at infinity. */
export type QuietStretch = { readonly from: number; readonly to: number }

/** A kept word and when it is said in the cut Post. */
export type TimedWord = HeardWord & {
  /** The word's place in the clip. */
  readonly n: number
  /** A breath comes before it, so its caption begins a new line. */
  readonly breath?: true
}

/** How a clip is cut: the seconds of it that are kept, a breath between each two, and what is said when. */
export type CutTimeline = {
  readonly pieces: readonly { readonly from: number; readonly to: number }[]
  readonly words: readonly TimedWord[]
  readonly seconds: number
}

type Piece = { from: number; to: number }

const { pause: LONGEST_PAUSE, breath: BREATH } = TALKING_RULES
/** How long the sound after the last word may take to die away. */
const LAST_SOUND_SECONDS = 1
/** How much of a word has to be heard after a silence that its start is moved out of. */
const VOICE_AFTER_QUIET = 0.02

/** Without quiet stretches every long gap between two words counts as silence. */
export function talkingTimeline(
  words: readonly HeardWord[],
  plan: Pick<TalkingPlan, 'keep' | 'cut'>,
  quiet?: readonly QuietStretch[],
): CutTimeline {
  const pieces: Piece[] = []
  const timed: TimedWord[] = []
  let at = 0
  for (const n of keptWords(plan)) {
    const word = words[n]
    if (!word) break
    const piece = pieces.at(-1)
    const before = timed.at(-1)?.n === n - 1 ? words[n - 1] : undefined
    const pause = before && pauseBetween(before.end, word.start, quiet)
    const isJoined = piece !== undefined && before !== undefined && !pause
    if (isJoined) {
      piece.to = word.end
      at += word.start - before.end
    } else {
      if (piece) at += BREATH
      if (piece && before && pause) {
        piece.to = pause.from
        at += pause.from - before.end + (word.start - pause.to)
      }
      pieces.push({ from: pause?.to ?? word.start, to: word.end })
    }
    const start = milliseconds(at)
    at += word.end - word.start
    const timedWord = { n, word: word.word, start, end: milliseconds(at) }
    timed.push(isJoined || !piece ? timedWord : { ...timedWord, breath: true })
  }
  if (quiet) at += keepLastSound(words, quiet, pieces.at(-1), timed.at(-1)?.n)
  return {
    pieces: pieces.map(({ from, to }) => ({ from: milliseconds(from), to: milliseconds(to) })),
    words: timed,
    seconds: milliseconds(at),
  }
}

/** How long a clip is spoken, from its first word to its last. */
export function spokenSeconds(words: readonly HeardWord[]): number {
  return milliseconds((words.at(-1)?.end ?? 0) - (words[0]?.start ?? 0))
}

/** The words of the kept part that no cut leaves out. */
export function keptWords({ keep, cut }: Pick<TalkingPlan, 'keep' | 'cut'>): readonly number[] {
  const cuts = cut.toSorted((one, other) => one.from - other.from)
  const kept: number[] = []
  let next = keep.from
  for (const { from, to } of [...cuts, { from: keep.to + 1, to: keep.to }]) {
    for (; next < from && next <= keep.to; next += 1) kept.push(next)
    next = Math.max(next, to + 1)
  }
  return kept
}

/** Moves the start of each word to where its voice is heard. */
export function talkingVoiceStarts(
  words: readonly HeardWord[],
  quiet: readonly QuietStretch[],
): readonly HeardWord[] {
  return words.map(word => {
    const start = quiet.reduce(
      (from, { to }) => (to > from && to < word.end - VOICE_AFTER_QUIET ? to : from),
      word.start,
    )
    return start === word.start ? word : { ...word, start }
  })
}

/** The words with those spelled right that were heard wrong. */
export function talkingSpelled(
  words: readonly HeardWord[],
  { spelling = [] }: Pick<TalkingPlan, 'spelling'>,
): readonly HeardWord[] {
  const fixes = new Map(spelling.map(({ word, text }) => [word, text]))
  return words.map((word, n) => {
    const text = fixes.get(n)
    return text === undefined ? word : { ...word, word: text }
  })
}

/** The silence between two words when it is long enough to be shortened. */
function pauseBetween(
  from: number,
  to: number,
  quiet: readonly QuietStretch[] = [{ from, to }],
): QuietStretch | undefined {
  let longest = { from, to: from }
  for (const stretch of quiet) {
    const inGap = { from: Math.max(from, stretch.from), to: Math.min(to, stretch.to) }
    if (inGap.to - inGap.from > longest.to - longest.from) longest = inGap
  }
  // To the millisecond, so that a gap of just the longest pause stays as it is.
  return milliseconds(longest.to - longest.from) > LONGEST_PAUSE ? longest : undefined
}

/** Lets the last piece run on to the silence after it, and gives the seconds that this adds. */
function keepLastSound(
  words: readonly HeardWord[],
  quiet: readonly QuietStretch[],
  piece?: Piece,
  last = -1,
): number {
  const end = words[last]?.end
  if (!piece || end === undefined) return 0
  const until = Math.min(end + LAST_SOUND_SECONDS, words[last + 1]?.start ?? Number.POSITIVE_INFINITY)
  const silence = quiet.find(({ from, to }) => to > piece.to && from <= until)
  if (!silence) return 0
  const before = piece.to
  piece.to = Math.max(before, Math.min(silence.from, until))
  return piece.to - before
}
