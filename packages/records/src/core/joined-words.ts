import { t } from './words.ts'

/** Names as a sentence lists them: "Reel, Story and Film". */
export function joinedWithAnd(names: readonly string[]): string {
  const last = names.at(-1) ?? ''
  if (names.length < 2) return last
  return t('{value} and {value2}', { value: names.slice(0, -1).join(', '), value2: last })
}

/** Names as an English line for an AI lists them: "reel, story or film". */
export function joinedWithOr(names: readonly string[]): string {
  const last = names.at(-1) ?? ''
  return names.length < 2 ? last : `${names.slice(0, -1).join(', ')} or ${last}`
}
