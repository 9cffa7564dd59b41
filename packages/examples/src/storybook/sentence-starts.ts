import { roundHalfEven } from '@vellora/records/core/rounding.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { writtenWords } from '@vellora/records/core/text-words.ts'
import { alignWordsToNarration, narrationWords } from '@vellora/records/timings/narration-alignment.ts'
import { type HeardWord, parseWordTimings } from '@vellora/records/timings/word-timings.ts'

/** A voice as it was heard; it is as long as its last word lasts. */
export type HeardVoice = { readonly words: readonly HeardWord[]; readonly seconds: number }

/** Reads the word timings that a step is given. Throws what is wrong with them. */
export function readWords(data: unknown): HeardVoice {
  const read = parseWordTimings(data)
  if (!read.ok) throw new Error(`reads word timings that cannot be used: ${read.problems.join(' ')}`)
  const last = read.value.at(-1)
  if (!last) throw new Error('reads word timings with no words in them.')
  return { words: read.value, seconds: last.end }
}

/** When each sentence is begun, in seconds. */
export function sentenceStarts(
  sentences: readonly string[],
  { words, seconds }: HeardVoice,
): readonly number[] {
  const counts = sentences.map(sentence => narrationWords(sentence).length)
  const aligned = alignWordsToNarration(words, sentences.join(' '), seconds)
  const total = sumOf(counts)
  return aligned.ok && aligned.value.length === total
    ? startsAfter(counts, aligned.value)
    : spreadStarts(sentences, words)
}

/** Whether a sentence is only a pause in the voice. */
export function isPause(sentence: string): boolean {
  return /^[.…\s]*$/.test(sentence)
}

/** Shares the heard words among the sentences by their lengths, for a voice that does not say the script. */
function spreadStarts(sentences: readonly string[], words: readonly HeardWord[]): readonly number[] {
  const counts = sentences.map(sentence => writtenWords(sentence).length)
  const scale = words.length / Math.max(1, sumOf(counts))
  return startsAfter(counts, words, scale)
}

function startsAfter(counts: readonly number[], words: readonly HeardWord[], scale = 1): readonly number[] {
  let before = 0
  return counts.map((count, index) => {
    const word = words[Math.min(roundHalfEven(before * scale), words.length - 1)]
    before += count
    return index === 0 ? 0 : (word?.start ?? 0)
  })
}
