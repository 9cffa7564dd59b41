import { t, type WordValues } from '../core/words.ts'

/** A Recipe step's name in the words language. Its own entry, marked as a step's, comes first. */
export function stepName(name: string, values?: WordValues): string {
  const key = `Recipe step · ${name}`
  const translated = t(key, values)
  return translated === key ? t(name) : translated
}
