import { t } from './words.ts'

/** Names as a sentence lists them: "Reel, Story and Film". */
export function joinedWithAnd(names: readonly string[]): string {
  const last = names.at(-1) ?? ''
  if (names.length < 2) return last
  return t('{value} and {value2}', { value: names.slice(0, -1).join(', '), value2: last })
}
