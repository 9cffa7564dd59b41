import type { StepSchema } from './answer-schema.ts'

/** A text of so many characters. */
export function textField(least: number, most: number): StepSchema {
  return { type: 'string', minLength: least, maxLength: most }
}

export function choiceField(options: readonly string[]): StepSchema {
  return { type: 'string', enum: options }
}

export function listField(items: StepSchema, least: number, most: number): StepSchema {
  return { type: 'array', minItems: least, maxItems: most, items }
}

/** An object with these fields and no others, all of them needed but the optional ones. */
export function closedObject(
  properties: Readonly<Record<string, StepSchema>>,
  optional: readonly string[] = [],
): StepSchema {
  return {
    type: 'object',
    additionalProperties: false,
    properties,
    required: Object.keys(properties).filter(name => !optional.includes(name)),
  }
}
