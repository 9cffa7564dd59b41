import { t } from '../core/words.ts'

/** A Recipe step's name in the words language. Its own entry, marked as a step's, comes first. */
export function stepName(name: string): string {
  const key = `Recipe step · ${name}`
  const translated = t(key)
  return translated === key ? t(name) : translated
}
