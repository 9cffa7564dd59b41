import { wordsLanguage } from '@vellora/records/core/words.ts'

/** The index that a key moves the focus to among `count` choices, round the ends; `undefined` for any other key. */
export function arrowMove(key: string, index: number, count: number): number | undefined {
  const right = wordsLanguage() === 'he' ? -1 : 1
  const next = new Map([
    ['ArrowDown', index + 1],
    ['ArrowUp', index - 1],
    ['ArrowRight', index + right],
    ['ArrowLeft', index - right],
    ['Home', 0],
    ['End', count - 1],
  ]).get(key)
  return next === undefined || count === 0 ? undefined : (next + count) % count
}
