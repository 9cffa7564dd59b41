/*
 * Compares the written lyrics with the words heard in a recording, in two separate ways. One scans
 * the heard words for whole lines and rebuilds the lyrics with their repeats; the other pairs
 * words and reports leftover runs made mostly of the lyrics' own words. Both compare normalised
 * keys, and words whose key is empty are dropped from what was heard, so indexes refer to that
 * shorter list.
 */
import { milliseconds } from '../../core/rounding.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import type { UnlistedRun } from './lyric-timings.ts'
import { agreement, lyricWordKey, pairWordKeys } from './lyric-words.ts'
import { LYRIC_LINES_MAX, type LyricLine, wordsOfLine } from './lyrics.ts'

/**
 * The identity is the line's joined keys, so copies of a chorus share it while each copy stays an
 * object of its own.
 */
type KeyedLine = { readonly line: LyricLine; readonly keys: readonly string[]; readonly identity: string }
type KeyedWord = HeardWord & { readonly key: string }

/** Lines of fewer words are found too easily. */
const REPEAT_LEAST_WORDS = 2
/** More heard words than the line has that a repeat may spread over. */
const REPEAT_SLACK = 2
/**
 * Applies to lines longer than HEARD_WHOLE_UP_TO; shorter ones must be heard in full.
 */
const REPEAT_SHARE = 3 / 4
const HEARD_WHOLE_UP_TO = 4

const UNLISTED_LEAST_WORDS = 2
const UNLISTED_GAP_SECONDS = 1.5
const UNLISTED_OWN_SHARE = 2 / 3
const UNLISTED_MOST = 10
const UNLISTED_OUTSIDE_SECONDS = 3

/** The lyrics in the order in which they are sung, when a line is sung more often than it is written. */
export function sungAsHeard(
  lines: readonly LyricLine[],
  heard: readonly HeardWord[],
): readonly LyricLine[] | undefined {
  const written = lines.map(keyedLine)
  // The list is reversed because a Map keeps the last value set for a key, which makes the first
  // written copy win. Repeats therefore take the section and part of that copy.
  const firsts = new Map(written.toReversed().map(line => [line.identity, line]))
  const sung = heardLines(
    written.filter(line => firsts.get(line.identity) === line),
    keyedWords(heard).map(({ key }) => key),
  )
  // Counts per identity, so a chorus written twice and sung twice changes nothing.
  if (!isAnyRepeated(sung, written)) return undefined
  const all = withUnheardLines(sung, written)
  if (all.length > LYRIC_LINES_MAX) return undefined
  const seen = new Set<KeyedLine>()
  return all.map((entry, index) => {
    const { instrumentalBefore, ...line } = entry.line
    // Music is kept only at a line's first place; a repeat would otherwise claim the same solo
    // again.
    const isFirst = !seen.has(entry)
    seen.add(entry)
    return { ...line, n: index + 1, ...(isFirst && instrumentalBefore && { instrumentalBefore }) }
  })
}

/** Singing of the lyrics' own words at places where the lyrics have none. */
export function unlistedSinging(
  lines: readonly LyricLine[],
  heard: readonly HeardWord[],
): readonly UnlistedRun[] {
  const keys = lines.flatMap(line => wordsOfLine(line).map(lyricWordKey))
  const own = new Set(keys.filter(key => key !== ''))
  const isOwn = ({ key }: KeyedWord) => own.has(key)
  const words = keyedWords(heard)
  const heardKeys = words.map(({ key }) => key)
  // Holds indexes into the heard words, which is why heardKeys must keep the order and length of
  // words.
  const paired = new Set(pairWordKeys(keys, heardKeys))
  const listed = words.filter((_, index) => paired.has(index))
  const from = (listed[0]?.start ?? 0) - UNLISTED_OUTSIDE_SECONDS
  // When nothing was paired this stays at minus infinity, so every word counts as outside and no
  // run is found.
  const to = (listed.at(-1)?.end ?? Number.NEGATIVE_INFINITY) + UNLISTED_OUTSIDE_SECONDS

  // Starts with an empty run so that there is one to push into. A listed word or a long gap opens
  // another, and runs left empty fall out at the length check.
  const runs: KeyedWord[][] = [[]]
  for (const [index, word] of words.entries()) {
    const last = runs.at(-1)?.at(-1)
    const isListed = paired.has(index) || word.start < from || word.end > to
    if (isListed || (last && milliseconds(word.start - last.end) > UNLISTED_GAP_SECONDS)) runs.push([])
    if (!isListed) runs.at(-1)?.push(word)
  }
  // Trims each run to its first and last own word. Without any own word both searches give -1, and
  // slice(-1, 0) is empty.
  return runs
    .map(run => run.slice(run.findIndex(isOwn), run.findLastIndex(isOwn) + 1))
    .filter(run => {
      const known = run.filter(isOwn).length
      // Four own words of five pass, as 3.33 are needed; two of five do not.
      return run.length >= UNLISTED_LEAST_WORDS && known >= run.length * UNLISTED_OWN_SHARE
    })
    .slice(0, UNLISTED_MOST)
    .map(run => ({
      words: run.map(({ word }) => word.trim()).join(' '),
      start: milliseconds(run[0]?.start ?? 0),
      end: milliseconds(run.reduce((latest, { end }) => Math.max(latest, end), 0)),
    }))
}

function keyedLine(line: LyricLine): KeyedLine {
  const keys = wordsOfLine(line)
    .map(lyricWordKey)
    .filter(key => key !== '')
  return { line, keys, identity: keys.join(' ') }
}

function keyedWords(heard: readonly HeardWord[]): readonly KeyedWord[] {
  return heard.map(word => ({ ...word, key: lyricWordKey(word.word) })).filter(({ key }) => key !== '')
}

/** The lines that are heard one after another; at each place the longest that is heard there. */
function heardLines(lines: readonly KeyedLine[], heard: readonly string[]): readonly KeyedLine[] {
  // Longer lines go first, or a short line that opens like a longer one would take its place.
  const longestFirst = lines
    .filter(({ keys }) => keys.length >= REPEAT_LEAST_WORDS)
    .toSorted((one, other) => other.keys.length - one.keys.length)
  const sung: KeyedLine[] = []
  let at = 0
  while (at < heard.length) {
    const found = firstHeardAt(longestFirst, heard, at)
    if (found) sung.push(found.line)
    // Jumps past a found line so that its words are not used again; otherwise moves on by one
    // word.
    at = found?.after ?? at + 1
  }
  return sung
}

function firstHeardAt(
  lines: readonly KeyedLine[],
  heard: readonly string[],
  at: number,
): { readonly line: KeyedLine; readonly after: number } | undefined {
  for (const line of lines) {
    const after = heardLineAt(line.keys, heard, at)
    if (after !== undefined) return { line, after }
  }
  return undefined
}

/** The place just after a line's last word, when enough of the line is heard from a place on. */
function heardLineAt(keys: readonly string[], heard: readonly string[], at: number): number | undefined {
  const agrees = (word: number, place: number) => {
    const [key, other] = [keys[word], heard[place]]
    return key !== undefined && other !== undefined && agreement(key, other) > 0
  }
  // A line must begin with its own first word, however well the rest agrees.
  if (!agrees(0, at)) return undefined
  let matched = 1
  let after = at + 1
  let word = 1
  let place = at + 1
  // Walks both lists in step. On a mismatch it skips a written word if the next one agrees, else a
  // heard word. A line of five words may spread over seven heard ones, and the place returned
  // follows the last match, so trailing strangers are left for the next line.
  while (word < keys.length && place < Math.min(heard.length, at + keys.length + REPEAT_SLACK)) {
    if (agrees(word, place)) {
      matched += 1
      word += 1
      place += 1
      after = place
    } else if (agrees(word + 1, place)) word += 1
    else place += 1
  }
  // Four words need all four, five need four and eight need six.
  const needed = keys.length <= HEARD_WHOLE_UP_TO ? keys.length : Math.ceil(keys.length * REPEAT_SHARE)
  return matched >= needed ? after : undefined
}

function isAnyRepeated(sung: readonly KeyedLine[], written: readonly KeyedLine[]): boolean {
  const timesWritten = Map.groupBy(written, ({ identity }) => identity)
  const timesSung = Map.groupBy(sung, ({ identity }) => identity)
  return [...timesSung].some(([identity, all]) => all.length > (timesWritten.get(identity)?.length ?? 0))
}

/** Puts each written line that was not heard before the next one that was, and the last ones at the end. */
function withUnheardLines(sung: readonly KeyedLine[], written: readonly KeyedLine[]): readonly KeyedLine[] {
  const heard = new Set(sung.map(({ identity }) => identity))
  const isHeard = ({ identity }: KeyedLine) => heard.has(identity)
  // Looks onward from the line's own place and gives an identity, not an object, because sung
  // holds only first copies. Undefined means that no heard line follows.
  const nextHeard = (line: KeyedLine) => written.slice(written.indexOf(line)).find(isHeard)?.identity
  const unheard = written.filter(line => !isHeard(line))
  const unheardBefore = Map.groupBy(unheard, nextHeard)
  // Only the first time a line is sung brings its unheard lines along; repeats would duplicate
  // them.
  const placed = sung.flatMap((line, place) =>
    sung.indexOf(line) === place ? [...(unheardBefore.get(line.identity) ?? []), line] : [line],
  )
  return [...placed, ...(unheardBefore.get(undefined) ?? [])]
}
