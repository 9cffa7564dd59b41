import { type Fields, isOneOf } from '../../core/parsed.ts'
import { sameJson } from '../../core/same-json.ts'
import type { Step } from '../../recipes/recipe.ts'
import { stepTypeOf } from '../../steps/step-types.ts'

/** What an edit changed in a step that another Recipe may have too. What it took away is undefined. */
type StepEdit = { readonly step: Step; readonly fields: Fields; readonly settings: Fields }

/** All else ties a step to those around it. */
const SHARED_FIELDS = ['does', 'model', 'effort', 'prompt'] as const

/** Whether a Recipe has the same step, so that an edit of one fits the other. */
export function hasSameStep(steps: readonly Step[], step: Step): boolean {
  return steps.some(other => other.id === step.id && stepTypeOf(other)?.id === stepTypeOf(step)?.id)
}

/** What changed in the steps that were there before and still are. */
export function stepEdits(before: readonly Step[], after: readonly Step[]): readonly StepEdit[] {
  return after.flatMap(step => {
    const old = before.find(other => hasSameStep([other], step))
    if (!old) return []
    const changed = changedFields(old, step)
    const fields = Object.fromEntries(changed.filter(([name]) => isOneOf(SHARED_FIELDS, name)))
    const settings = Object.fromEntries(changedFields(old.settings, step.settings))
    return Object.keys({ ...fields, ...settings }).length > 0 ? [{ step, fields, settings }] : []
  })
}

/** Another Recipe's steps with the same edits, in those that it has too. */
export function withStepEdits(steps: readonly Step[], edits: readonly StepEdit[]): readonly Fields[] {
  return steps.map(step => {
    const edit = edits.find(each => hasSameStep([step], each.step))
    return edit ? { ...step, ...edit.fields, settings: { ...step.settings, ...edit.settings } } : step
  })
}

function changedFields(before: Fields, after: Fields): readonly (readonly [string, unknown])[] {
  const names = new Set([...Object.keys(before), ...Object.keys(after)])
  return [...names].filter(name => !sameJson(before[name], after[name])).map(name => [name, after[name]])
}
