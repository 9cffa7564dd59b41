/*
 * Turns an AI's answer into a TalkingPlan, or into a list of sentences that say what to mend. The
 * reading goes in order: keep first, then the cuts inside it, then the timeline these two give,
 * whose kept words and start times decide which key words and topics are allowed. The readers
 * report through a shared addProblem and go on, so one answer can bring back several problems at
 * once. Some things are tidied without a problem: topics that come too early or too close
 * together, and second fixes for one word.
 */
import {
  fieldsOf,
  isOneOf,
  isRecord,
  isWholeBetween,
  jsonText,
  type ReadResult,
  trimmedText,
  typedText,
  unreadable,
} from '../../core/parsed.ts'
import { type AddProblem, readFields } from '../../core/read-fields.ts'
import { milliseconds } from '../../core/rounding.ts'
import { writtenWords } from '../../core/text-words.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import {
  type PlanCut,
  type PlanTopic,
  type SpellingFix,
  TALKING_CUT_REASONS,
  TALKING_RULES,
  type TalkingPlan,
  type WordRange,
} from './talking.ts'
import { TALKING_ICONS } from './talking-icons.ts'
import { type CutTimeline, spokenSeconds, talkingTimeline } from './talking-timeline.ts'

const { shortest: SHORTEST, longest: LONGEST } = TALKING_RULES
/** What the advice on a wrong length aims at, inside the limits. */
const AIM_AT_LEAST = SHORTEST + 5
/**
 * With limits of 20 and 60 seconds the advice aims at 25 and 55, so a plan that follows it roughly
 * still fits.
 */
const AIM_AT_MOST = LONGEST - 5
/**
 * Counted in characters, before the spaces around the text are trimmed.
 */
const WHAT_MOST = 60
const SPELLING_MOST = { characters: 40, words: 3 } as const

/** What captions are drawn with; a text that holds one could change them, as a line break could. */
const CAPTION_CODES = /[{}\\]/g

/** Reads the edit plan that an AI wrote over numbered words; the sentences go back to it. */
export function readTalkingPlan(answer: unknown, words: readonly HeardWord[]): ReadResult<TalkingPlan> {
  if (words.length === 0) return unreadable('Nobody speaks in the clip.')
  if (!isRecord(answer)) return unreadable('The edit plan is not an object.')
  // Defaults stand in only for a field that is left out. A null still reaches listOf and is
  // reported as not a list.
  const { topics = [], more = [], spelling: fixes = [] } = answer
  const read = readFields(addProblem => {
    const keep = readKeep(answer.keep, words, addProblem)
    const cut = readCuts(answer.cut, words, keep, addProblem)
    // Without a readable keep there is no timeline, so starts below is empty and each key word or
    // topic is reported as not kept as well.
    const timeline = keep && talkingTimeline(words, { keep, cut })
    if (keep && timeline) checkLength(words, { keep, cut }, timeline, addProblem)
    const starts = new Map(timeline?.words.map(({ n, start }) => [n, start]))
    return {
      keep,
      cut,
      key: readKeyWords(answer.key, starts, addProblem),
      topics: readTopics(topics, starts, addProblem),
      hook: readHook(answer.hook, addProblem),
      more: readOtherParts(more, words, keep, addProblem),
      spelling: readSpelling(fixes, words, addProblem),
    }
  })
  if (!read.ok) return read
  const { spelling, ...plan } = read.value
  // An empty list of fixes is left off, so a plan has the spelling field only when there is
  // something to fix.
  return { ok: true, value: spelling.length > 0 ? { ...plan, spelling } : plan }
}

/** How many of the kept words may be key words. */
export function keyWordsMost(keptWords: number): number {
  // Rounded down, but at least one: with one key word for every 3 kept words, 2 kept words allow 1
  // and 116 allow 38.
  return Math.max(1, Math.floor(keptWords / TALKING_RULES.wordsPerKey))
}

function readKeep(
  value: unknown,
  words: readonly HeardWord[],
  addProblem: AddProblem,
): WordRange | undefined {
  const keep = readWordRange(value, words, 'keep', addProblem)
  const last = words.length - 1
  // An unreadable keep counts as not all of the clip, so a short clip then gets both sentences,
  // the second of which says what to write.
  const isAll = keep?.from === 0 && keep.to === last
  if (!isAll && spokenSeconds(words) <= TALKING_RULES.keepWholeUpTo) {
    addProblem(
      `The clip is ${TALKING_RULES.keepWholeUpTo} seconds or shorter, so keep must be all of it, from word 0 to word ${last}.`,
    )
  }
  return keep
}

function readCuts(
  value: unknown,
  words: readonly HeardWord[],
  keep: WordRange | undefined,
  addProblem: AddProblem,
): readonly PlanCut[] {
  const cuts = listOf(value, 'cut', addProblem).flatMap((item, index) => {
    const name = `cut ${index + 1}`
    const range = readWordRange(item, words, name, addProblem)
    const { why } = fieldsOf(item)
    // The reason is checked first, so a cut without one is not also told that it lies outside
    // keep. When keep itself could not be read, the inside check is skipped.
    if (!isOneOf(TALKING_CUT_REASONS, why)) {
      addProblem(`${name} has no reason: why must be one of ${TALKING_CUT_REASONS.join(', ')}.`)
    } else if (range && keep && (range.from < keep.from || range.to > keep.to)) {
      addProblem(`${name} is not inside the kept part.`)
    } else if (range) {
      return [{ ...range, why }]
    }
    return []
  })
  // Once sorted by start, each cut needs comparing only with the one before: if no neighbours
  // overlap, no two cuts do. Both ends belong to a cut, so 3 to 5 and 5 to 6 clash on word 5.
  const sorted = cuts.toSorted((one, other) => one.from - other.from)
  for (const [index, { from }] of sorted.entries()) {
    const before = sorted[index - 1]
    if (before && from <= before.to) addProblem('Two cuts overlap.')
  }
  return sorted
}

function checkLength(
  words: readonly HeardWord[],
  plan: Pick<TalkingPlan, 'keep' | 'cut'>,
  timeline: CutTimeline,
  addProblem: AddProblem,
): void {
  const { seconds } = timeline
  // The length limits apply only to clips too long to be kept whole; a shorter clip may be under
  // the least length.
  if (timeline.words.length === 0) {
    addProblem('The cuts leave no words.')
  } else if (spokenSeconds(words) > TALKING_RULES.keepWholeUpTo && !isPostLength(seconds)) {
    addProblem(
      `The kept part is ${seconds.toFixed(1)} seconds once cut; it must be ${SHORTEST} to ${LONGEST}.${keptHint(words, plan, timeline)}`,
    )
  }
}

/** How a kept part of a wrong length could be mended; it follows the sentence about the length. */
function keptHint(
  words: readonly HeardWord[],
  { keep, cut }: Pick<TalkingPlan, 'keep' | 'cut'>,
  { words: kept, seconds }: CutTimeline,
): string {
  // The same stretch without its cuts, to tell what the cuts really take. A breath left at a cut
  // counts against it: 2 s of cut words with 0.15 s left take 1.85 s.
  const whole = talkingTimeline(words, { keep, cut: [] }).seconds
  const cuts = cut.length > 0 ? ` Your cuts take ${(whole - seconds).toFixed(1)} s of it.` : ''
  // Measures the Post as if keep ended at another word, with only the cuts that end by then. Each
  // call builds a whole timeline, so the loops below should make few of them.
  const upTo = (to: number) => {
    const ended = { keep: { from: keep.from, to }, cut: cut.filter(stretch => stretch.to <= to) }
    return talkingTimeline(words, ended).seconds
  }
  if (seconds < SHORTEST) {
    // Words after keep are added one at a time until the aim is reached. If the clip ends first,
    // only an earlier start or fewer cuts can help.
    for (let to = keep.to + 1; to < words.length; to += 1) {
      const length = upTo(to)
      if (length >= AIM_AT_LEAST) {
        return `${cuts} Keep to word ${to} (about ${Math.round(length)} s once cut), or cut less.`
      }
    }
    return `${cuts} Start the kept part earlier, or cut less.`
  }
  // Up to no later word does it fit; an hour's words tried one by one would take seconds.
  const tooFar = kept.find(({ end }) => end > AIM_AT_MOST)?.n ?? keep.to
  // Starts just before the first word that ends past the aim. For words of half a second kept from
  // 0 to 130, that word is 110, ending at 55.5 s, so the first try is word 109 with 55.0 s.
  for (let to = tooFar - 1; to > keep.from; to -= 1) {
    const length = upTo(to)
    if (length <= AIM_AT_MOST) {
      return `${cuts} End the kept part at word ${to} (about ${Math.round(length)} s once cut), on a finished thought.`
    }
  }
  return cuts
}

/** The kept words and the seconds at which each starts in the cut Post. */
type Starts = ReadonlyMap<unknown, number>

function readKeyWords(value: unknown, starts: Starts, addProblem: AddProblem): readonly number[] {
  const key = new Set<number>()
  for (const item of listOf(value, 'key', addProblem)) {
    // The map holds kept words only, so this one lookup refuses cut words, words outside keep and
    // numbers that are not in the clip.
    if (typeof item !== 'number' || !starts.has(item))
      addProblem(`Key word ${jsonText(item)} is not a kept word.`)
    else if (key.has(item)) addProblem(`Key word ${item} is named twice.`)
    else key.add(item)
  }
  // Only accepted, distinct key words are counted, against the words left after the cuts.
  const most = keyWordsMost(starts.size)
  if (key.size > most) {
    addProblem(
      `There are ${key.size} key words; at most ${most} (one for every ${TALKING_RULES.wordsPerKey} kept words).`,
    )
  }
  return [...key]
}

function readTopics(value: unknown, starts: Starts, addProblem: AddProblem): readonly PlanTopic[] {
  const topics = listOf(value, 'topics', addProblem).flatMap((item, index) => {
    const { word, icon, what } = fieldsOf(item)
    const name = `Topic ${index + 1}`
    if (typeof word !== 'number' || !starts.has(word)) addProblem(`${name} is not on a kept word.`)
    else if (!isOneOf(TALKING_ICONS, icon))
      addProblem(`${name}'s icon ${jsonText(icon)} is not one of the 3D icons.`)
    else if (typeof what !== 'string' || what.trim() === '' || what.length > WHAT_MOST) {
      addProblem(`${name} must say what it shows in 1 to ${WHAT_MOST} letters.`)
    } else return [{ word, icon, what: what.trim() }]
    return []
  })
  // Spacing comes last because it needs start times, which only topics on kept words have.
  return spacedTopics(topics, starts)
}

/** Drops the topics that come too early, or too soon after the one before. */
function spacedTopics(topics: readonly PlanTopic[], starts: Starts): readonly PlanTopic[] {
  const startOf = ({ word }: PlanTopic) => starts.get(word) ?? 0
  // The earliest moment the next topic may start. It moves on only when a topic is kept, so a
  // dropped one does not push back those after it. This works only because the topics are sorted
  // by start before the filter.
  let from: number = TALKING_RULES.firstPicture
  return topics
    .toSorted((one, other) => startOf(one) - startOf(other))
    .filter(topic => {
      const start = startOf(topic)
      if (start < from) return false
      // Rounded so that a tiny floating-point remainder does not drop a topic that comes exactly
      // one gap later.
      from = milliseconds(start + TALKING_RULES.pictureGap)
      return true
    })
}

function readHook(value: unknown, addProblem: AddProblem): string {
  const hook = trimmedText(value)
  const count = writtenWords(hook).length
  if (count === 0 || count > TALKING_RULES.hookWords) {
    addProblem(`The hook must be 1 to ${TALKING_RULES.hookWords} words.`)
  }
  return hook
}

function readOtherParts(
  value: unknown,
  words: readonly HeardWord[],
  keep: WordRange | undefined,
  addProblem: AddProblem,
): readonly WordRange[] {
  const parts: WordRange[] = []
  for (const [index, item] of listOf(value, 'more', addProblem).entries()) {
    const name = `Other part ${index + 1}`
    const part = readWordRange(item, words, name, addProblem)
    // readWordRange has already reported why there is no range.
    if (!part) continue
    // Other parts have no cuts of their own, so they are measured with an empty list. Only parts
    // of a right length that overlap nothing are added, so a refused part cannot clash with a
    // later one.
    const { seconds } = talkingTimeline(words, { keep: part, cut: [] })
    if (!isPostLength(seconds)) {
      addProblem(`${name} is ${seconds.toFixed(1)} seconds; it must be ${SHORTEST} to ${LONGEST}.`)
    } else if ([...parts, ...(keep ? [keep] : [])].some(other => overlap(part, other))) {
      addProblem(`${name} overlaps another part.`)
    } else parts.push(part)
  }
  if (parts.length > TALKING_RULES.moreParts) {
    addProblem(`There are ${parts.length} other parts; at most ${TALKING_RULES.moreParts}.`)
  }
  return parts
}

function readSpelling(
  value: unknown,
  words: readonly HeardWord[],
  addProblem: AddProblem,
): readonly SpellingFix[] {
  const fixes = new Map<number, SpellingFix>()
  for (const [index, item] of listOf(value, 'spelling', addProblem).entries()) {
    const { word, text } = fieldsOf(item)
    // Cleaned before it is checked, so the limits hold for the text that will be drawn: "{}"
    // becomes empty and is refused, and a line break becomes a space.
    const right = typedText(text).replace(CAPTION_CODES, '').replace(/\s+/g, ' ').trim()
    const name = `Spelling fix ${index + 1}`
    // Any word of the clip may be fixed, also one that is cut or outside keep.
    if (!isWholeBetween(word, 0, words.length - 1)) addProblem(`${name} is not on a word of the clip.`)
    else if (
      right === '' ||
      right.length > SPELLING_MOST.characters ||
      writtenWords(right).length > SPELLING_MOST.words
    ) {
      addProblem(`${name} must be the word's right spelling, at most ${SPELLING_MOST.words} words.`)
    } else if (!fixes.has(word)) fixes.set(word, { word, text: right })
  }
  return [...fixes.values()]
}

function readWordRange(
  value: unknown,
  words: readonly HeardWord[],
  name: string,
  addProblem: AddProblem,
): WordRange | undefined {
  const { from, to } = fieldsOf(value)
  const last = words.length - 1
  if (!isWholeBetween(from, 0, last) || !isWholeBetween(to, 0, last)) {
    return addProblem(`${name} is not a from and to word of the clip.`)
  }
  // A single word, with from equal to to, is a range. Only these two fields are passed on, so
  // extra ones in the answer are dropped.
  return from > to ? addProblem(`${name} starts after it ends.`) : { from, to }
}

function listOf(value: unknown, name: string, addProblem: AddProblem): readonly unknown[] {
  // Array.from fills the holes of a sparse array with undefined, so they are read like other
  // entries instead of being skipped by flatMap.
  if (Array.isArray(value)) return Array.from(value)
  addProblem(`${name} is not a list.`)
  return []
}

function isPostLength(seconds: number): boolean {
  return seconds >= SHORTEST && seconds <= LONGEST
}

function overlap(one: WordRange, other: WordRange): boolean {
  // Both ends belong to a range, so two ranges that share a single word overlap.
  return one.from <= other.to && other.from <= one.to
}
