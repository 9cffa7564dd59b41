import { t, wordsLanguage } from './words.ts'

/** Between two Latin names in a Hebrew line it keeps the first one first. */
const RIGHT_TO_LEFT_MARK = '\u200F'

/** Names as a sentence lists them: "Reel, Story and Film". */
export function joinedWithAnd(names: readonly string[]): string {
  const last = names.at(-1) ?? ''
  if (names.length < 2) return last
  const comma = wordsLanguage() === 'he' ? `,${RIGHT_TO_LEFT_MARK} ` : ', '
  return t('{names} and {last}', { names: names.slice(0, -1).join(comma), last })
}

/** The name of a Page, Pipeline or Post inside a sentence. Hebrew has no capitals to set it off from the words around it. */
export function nameInSentence(name: string): string {
  return wordsLanguage() === 'he' ? `״${name}״` : name
}

/** Names as an English line for an AI lists them: "reel, story or film". */
export function joinedWithOr(names: readonly string[]): string {
  const last = names.at(-1) ?? ''
  return names.length < 2 ? last : `${names.slice(0, -1).join(', ')} or ${last}`
}
