import { ownValue } from '../core/own-value.ts'
import { isRecord } from '../core/parsed.ts'
import { checkAgainstSchema, isSchemaType, type StepSchema } from './answer-schema.ts'

/** Keywords that the strict form leaves out, or writes anew below the others. */
const LEFT_OUT = ['$schema', 'default', 'examples', 'minLength', 'maxLength']
const WRITTEN_ANEW = ['properties', 'required', 'additionalProperties']

/**
 * The form of a schema that Codex takes: every object requires all of its properties and allows no others, and
 * what was optional may be null.
 */
export function strictSchema(schema: StepSchema): StepSchema {
  const kept = Object.entries(schema)
    .filter(([keyword]) => !LEFT_OUT.includes(keyword) && !WRITTEN_ANEW.includes(keyword))
    .map(([keyword, setting]): [string, unknown] => [keyword, strictSetting(keyword, setting)])
  const properties = strictProperties(schema)
  return {
    ...Object.fromEntries(kept),
    ...(properties && { properties, required: Object.keys(properties), additionalProperties: false }),
  }
}

/** An answer to the strict form without the nulls that stand for what was left out; the schema is the step's own. */
export function withoutNullOptionals(answer: unknown, schema: StepSchema): unknown {
  const { anyOf, items, properties, required } = schema
  if (Array.isArray(anyOf)) {
    for (const branch of anyOf.filter(isRecord)) {
      const restored = withoutNullOptionals(answer, branch)
      if (checkAgainstSchema(restored, branch).length === 0) return restored
    }
    return answer
  }
  if (Array.isArray(answer) && isRecord(items)) return answer.map(item => withoutNullOptionals(item, items))
  if (!isRecord(answer) || !isRecord(properties)) return answer
  const restored = Object.entries(answer).flatMap(([name, value]): [string, unknown][] => {
    const node = ownValue(properties, name)
    if (!isRecord(node)) return [[name, value]]
    const isLeftOut = value === null && !isIn(required, name) && !allowsNull(node)
    return isLeftOut ? [] : [[name, withoutNullOptionals(value, node)]]
  })
  return Object.fromEntries(restored)
}

function strictSetting(keyword: string, setting: unknown): unknown {
  if (keyword === 'items' && isRecord(setting)) return strictSchema(setting)
  if (keyword !== 'anyOf' || !Array.isArray(setting)) return setting
  return setting.map((branch: unknown) => (isRecord(branch) ? strictSchema(branch) : branch))
}

/** The properties of an object's node; an object that names none has none. */
function strictProperties({ type, properties, required }: StepSchema): StepSchema | undefined {
  if (!isRecord(properties)) return type === 'object' || isIn(type, 'object') ? {} : undefined
  const strict = Object.entries(properties).map(([name, node]): [string, unknown] => {
    if (!isRecord(node)) return [name, node]
    return [name, isIn(required, name) ? strictSchema(node) : orNull(strictSchema(node))]
  })
  return Object.fromEntries(strict)
}

function orNull(node: StepSchema): StepSchema {
  if (allowsNull(node)) return node
  const { type, enum: known } = node
  const isPrimitive = isSchemaType(type) && type !== 'object' && type !== 'array'
  if (!isPrimitive || Object.hasOwn(node, 'const')) return { anyOf: [node, { type: 'null' }] }
  return { ...node, type: [type, 'null'], ...(Array.isArray(known) && { enum: [...known, null] }) }
}

function allowsNull({ type, enum: known, anyOf, ...node }: StepSchema): boolean {
  return (
    type === 'null' ||
    isIn(type, 'null') ||
    isIn(known, null) ||
    node.const === null ||
    (Array.isArray(anyOf) && anyOf.some(branch => isRecord(branch) && allowsNull(branch)))
  )
}

function isIn(list: unknown, value: unknown): boolean {
  return Array.isArray(list) && list.includes(value)
}
