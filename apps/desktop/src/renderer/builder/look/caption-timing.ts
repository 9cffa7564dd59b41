import type { TalkingShow } from '@vellora/records/footage/talking/talking-style.ts'

export type SampleWord = {
  readonly start: number
  /** The letters that show, and those that only keep their place. */
  readonly typed: string
  readonly untyped: string
  readonly isOn: boolean
  readonly isKey: boolean
  readonly isLit: boolean
}

const FIRST_START = 0.4
const WORD_SECONDS = 0.5
const LEAD_SECONDS = 0.05
const END = 3.6
const KEY_WORD = 2

/** How each word of the sample caption stands at a time of the preview's loop. */
export function sampleWordsAt(words: readonly string[], show: TalkingShow, time: number): SampleWord[] {
  const isCaptionOn = time >= FIRST_START - LEAD_SECONDS && time < END
  return words.map((word, place) => {
    const start = FIRST_START + place * WORD_SECONDS
    const since = time - start
    const letters = [...word]
    const count =
      show === 'typewriter' ? Math.max(1, Math.ceil((since / WORD_SECONDS) * letters.length)) : letters.length
    const isKey = show === 'key_words' && place === KEY_WORD
    return {
      start,
      typed: letters.slice(0, count).join(''),
      untyped: letters.slice(count).join(''),
      isOn: isCaptionOn && (show === 'sentence' || show === 'key_words' || since >= 0),
      isKey,
      isLit: isKey && since >= 0 && since < WORD_SECONDS,
    }
  })
}
