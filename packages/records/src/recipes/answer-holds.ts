import { areStrings, fieldsOf } from '../core/parsed.ts'

/** A longer choice, as of a hundred themes, says no more than its name. */
const CHOICES_TOLD = 12

/**
 * What an answer of this form holds, for an AI: its fields, two deep, and what each may be where that is a choice. A
 * composed Recipe shows only what is named.
 */
export function answerHolds(schema: unknown, isComposed = false, depth = 2): string {
  const { properties, items } = fieldsOf(schema)
  const node = fieldsOf(properties ? schema : items)
  const fields = Object.entries(fieldsOf(node.properties))
  if (depth === 0 || fields.length === 0) return ''
  const told = fields.map(([name, field]) => {
    const { enum: choices } = fieldsOf(field)
    const isChoice = areStrings(choices) && choices.length <= CHOICES_TOLD
    const holds = isChoice ? `one of ${choices.join(', ')}` : answerHolds(field, isComposed, depth - 1)
    return holds ? `${name} (${holds})` : name
  })
  // A form that takes other fields may name only the few that are checked.
  const isWhole = isComposed || node.additionalProperties === false
  return [...told, ...(isWhole ? [] : ['and more'])].join(', ')
}
