import { DAY_MS } from '../core/calendar-days.ts'
import { isTime } from '../core/parsed.ts'
import { type Read, readerOf, stringUpTo, textUpTo, wholeList } from '../core/shape.ts'

/** What one editor holds: more than any of Vellora's texts may have. */
export const TYPED_WORDS_MAX = 300_000
const ALL_WORDS_MAX = 1_000_000
const PLACES_MOST = 50
const KEPT_MS = 30 * DAY_MS

const readEntry = readerOf({
  /** Which editor, of which Post or Pipeline. */
  place: textUpTo(300),
  words: stringUpTo(TYPED_WORDS_MAX),
  at: isTime,
})

/** What a person has typed and not saved, so that a crash does not take it. The newest comes last. */
export type TypedWords = readonly Read<typeof readEntry>[]

export function parseTypedWords(value: unknown): TypedWords | undefined {
  return wholeList(value, readEntry)
}

/** The words with those of one place replaced, or gone without new ones. Old ones make room. */
export function withTypedWords(
  all: TypedWords,
  { place, words }: { readonly place: string; readonly words: string | null },
  now: number,
): TypedWords {
  const others = all.filter(entry => entry.place !== place && now - Date.parse(entry.at) < KEPT_MS)
  const changed = words === null ? others : [...others, { place, words, at: new Date(now).toISOString() }]
  let room = ALL_WORDS_MAX
  const fits = changed.toReversed().filter(entry => {
    room -= entry.words.length
    return room >= 0
  })
  return fits.slice(0, PLACES_MOST).toReversed()
}
