import { milliseconds } from '../core/rounding.ts'
import type { HeardWord } from './word-timings.ts'

/** A few words of a voice that are shown together, in frames. */
export type CaptionGroup = {
  readonly from: number
  readonly frames: number
  readonly words: readonly { readonly text: string; readonly from: number }[]
}

const WORDS_MOST = 4
const SUNG_WORDS_MOST = 8
const PAUSE_SECONDS = 0.6
const HOLD_SECONDS = 0.4
const SENTENCE_END = /[.!?]["')\]]*$/

/** Groups a voice's words into captions that end with their sentence or sung line, before a pause, or when they are full. */
export function captionGroups(
  words: readonly HeardWord[],
  fps: number,
  frames: number,
): readonly CaptionGroup[] {
  const frameOf = (seconds: number) => Math.round(seconds * fps)
  const groups = grouped(words)
  return groups.flatMap((group, index) => {
    const from = frameOf(group[0]?.start ?? 0)
    const next = groups[index + 1]?.[0]
    const end = Math.min(
      frames,
      frameOf((group.at(-1)?.end ?? 0) + HOLD_SECONDS),
      next ? frameOf(next.start) : frames,
    )
    if (end <= from) return []
    const shown = group.map(({ word, start }) => ({ text: word, from: Math.max(from, frameOf(start)) }))
    return [{ from, frames: end - from, words: shown }]
  })
}

function grouped(words: readonly HeardWord[]): readonly (readonly HeardWord[])[] {
  const groups: HeardWord[][] = []
  let group: HeardWord[] = []
  for (const [index, word] of words.entries()) {
    group.push(word)
    const next = words[index + 1]
    const isPause = !next || milliseconds(next.start - word.end) > PAUSE_SECONDS
    const isSung = word.line !== undefined
    const isFull = group.length === (isSung ? SUNG_WORDS_MOST : WORDS_MOST)
    const isEnd = isSung ? next?.line !== word.line : isPause || SENTENCE_END.test(word.word)
    if (isFull || isEnd) {
      groups.push(group)
      group = []
    }
  }
  return groups
}
