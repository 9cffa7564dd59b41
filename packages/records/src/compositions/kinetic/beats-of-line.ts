import { isNotBlank, isRecord, type ReadResult, recordsIn, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { KINETIC_SHEET, spelledWords } from './kinetic-sheet.ts'

const { minBeats, maxBeats, maxWords, maxWordChars, maxBeatChars } = KINETIC_SHEET

type Sheet = Readonly<Record<string, unknown>>

/**
 * A beat sheet whose line a person may have changed, with beats that spell it. They arrive as the earlier ones did; a
 * line that cannot be cut into beats says what it has to be.
 */
export function withBeatsOfLine(sheet: Sheet): ReadResult<Sheet> {
  const { line } = sheet
  const beats = recordsIn(sheet.beats)
  const before = beats.map(({ words }) => (isNotBlank(words) ? words.trim() : ''))
  if (!isNotBlank(line) || beats.length === 0 || spelledWords(before.join(' ')) === spelledWords(line)) {
    return { ok: true, value: sheet }
  }
  const words = line.trim().split(/\s+/)
  const cut = cutLike(before, words) ?? cutNear(before.length, words)
  if (!cut) return unreadable(whyNotCut(words))
  const last = cut.length - 1
  const arriving = (place: number) =>
    place === last ? beats.at(-1) : beats[place % Math.max(1, beats.length - 1)]
  return {
    ok: true,
    value: { ...sheet, beats: cut.map((landing, place) => ({ ...arriving(place), words: landing })) },
  }
}

/** The same for a file that may hold anything. What cannot be put right stays as it is. */
export function mendedSheet(written: unknown): unknown {
  const mended = isRecord(written) ? withBeatsOfLine(written) : undefined
  return mended?.ok ? mended.value : written
}

/** As many words in each beat as before, for a line in which words were only replaced. */
function cutLike(before: readonly string[], words: readonly string[]): readonly string[] | undefined {
  let from = 0
  const beats = before.map(beat => {
    const count = beat.split(/\s+/).length
    from += count
    return words.slice(from - count, from)
  })
  return from === words.length && beats.every(isBeat) ? beats.map(joined) : undefined
}

/** Evenly, into about as many beats as before. */
function cutNear(count: number, words: readonly string[]): readonly string[] | undefined {
  const counts = Array.from({ length: maxBeats - minBeats + 1 }, (_, more) => minBeats + more)
  const nearest = counts.toSorted((one, other) => Math.abs(one - count) - Math.abs(other - count))
  for (const beats of nearest) {
    const cut = evenCut(words, beats)
    if (cut) return cut.map(joined)
  }
  return undefined
}

type Cut = readonly (readonly string[])[]

/** The cut into so many beats whose lengths differ least. */
function evenCut(words: readonly string[], beats: number): Cut | undefined {
  // After each beat: the best cut of the first so many words.
  let ends = new Map<number, { readonly cut: Cut; readonly cost: number }>([[0, { cut: [], cost: 0 }]])
  for (let beat = 0; beat < beats; beat++) {
    const next: typeof ends = new Map()
    for (const [from, { cut, cost }] of ends) {
      for (let to = from + 1; to <= Math.min(from + maxWords, words.length); to++) {
        const landing = words.slice(from, to)
        const sum = cost + joined(landing).length ** 2
        if (isBeat(landing) && sum < (next.get(to)?.cost ?? Number.POSITIVE_INFINITY)) {
          next.set(to, { cut: [...cut, landing], cost: sum })
        }
      }
    }
    ends = next
  }
  return ends.get(words.length)?.cut
}

function isBeat(words: readonly string[]): boolean {
  return (
    words.length <= maxWords &&
    joined(words).length <= maxBeatChars &&
    words.every(word => word.length <= maxWordChars)
  )
}

function joined(words: readonly string[]): string {
  return words.join(' ')
}

function whyNotCut(words: readonly string[]): string {
  const word = words.find(each => each.length > maxWordChars)
  if (word !== undefined) {
    return t('"{word}" is too long to be set large: use words of at most {most} letters.', {
      word,
      most: maxWordChars,
    })
  }
  return words.length < minBeats
    ? t('The words of the line land one after another, so it needs at least {least} words.', {
        least: minBeats,
      })
    : t('The line is too long to be set large: write a shorter one.')
}
