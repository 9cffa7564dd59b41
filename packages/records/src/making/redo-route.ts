import type { RuleResult } from '../core/parsed.ts'

/** The longest reason why a note needs a change of the Recipe. */
export const RECIPE_CHANGE_WHY_MAX_LENGTH = 400

export function cleanRecipeChangeWhy(value: unknown): RuleResult<string, 'invalid'> {
  const why = typeof value === 'string' ? value.trim() : ''
  const isGiven = why !== '' && [...why].length <= RECIPE_CHANGE_WHY_MAX_LENGTH
  return isGiven ? { ok: true, value: why } : { ok: false, rule: 'invalid' }
}
