import { ownValue } from '@vellora/records/core/own-value.ts'

/** What fills the places of a prompt, by the places' names. */
export type PromptValues = Readonly<Record<string, string | number | undefined>>

/** A doubled brace, a place, or a brace that belongs to nothing. */
const PIECES = /\{\{|\}\}|\{([^}]*)\}|[{}]/g
const FIELD = /^([A-Za-z_][A-Za-z0-9_]*)(?::\.(\d{1,2})f)?$/
/** Enough decimals after the kept ones to see that a number lies exactly halfway. */
const DECIMALS_LOOKED_AT = 30
const DECIMALS_MOST = 100

/**
 * Fills a prompt as Python's `format` does, in which the sample prompts are written: `{name}`, `{name:.1f}`, and a
 * doubled brace for a brace. Throws when a place cannot be filled.
 */
export function formatLikePython(template: string, values: PromptValues): string {
  return template.replace(PIECES, (piece: string, field: string | undefined) => {
    if (field !== undefined) return filledField(field, values)
    if (piece.length === 2) return piece.charAt(0)
    throw new Error(
      piece === '{' ? 'The prompt has a "{" that is never closed.' : 'The prompt has a single "}".',
    )
  })
}

function filledField(field: string, values: PromptValues): string {
  const [, name, decimals] = FIELD.exec(field) ?? []
  if (name === undefined) throw new Error(`The prompt has a field {${field}} that Vellora cannot read.`)
  const value = ownValue(values, name)
  if (value === undefined) throw new Error(`The prompt has a field "${name}" that was given no value.`)
  if (decimals === undefined) return String(value)
  if (typeof value !== 'number') {
    throw new Error(`The prompt formats "${name}" as a number, and it is not a number.`)
  }
  return fixed(value, Number(decimals))
}

/** Rounds half to even; `toFixed` rounds an exact half away from zero. */
function fixed(value: number, decimals: number): string {
  const exact = Math.abs(value).toFixed(Math.min(decimals + DECIMALS_LOOKED_AT, DECIMALS_MOST))
  const [whole = '', fraction = ''] = exact.split('.')
  const kept = fraction.slice(0, decimals)
  const isHalf = /^50*$/.test(fraction.slice(decimals))
  if (!isHalf || !/[02468]$/.test(whole + kept)) return value.toFixed(decimals)
  return `${value < 0 ? '-' : ''}${whole}${decimals > 0 ? `.${kept}` : ''}`
}
