import { fieldsOf } from '../core/parsed.ts'
import type { Step } from './recipe.ts'

/** Whether a Recipe's Posts say a quote, which may then rest for some Posts. */
export function writesQuotes(steps: readonly Pick<Step, 'settings'>[]): boolean {
  return steps.some(({ settings }) => Object.hasOwn(fieldsOf(fieldsOf(settings.schema).properties), 'quote'))
}
