import { ownValue } from '../core/own-value.ts'
import {
  areStrings,
  fieldsOf,
  isCount,
  isNumber,
  isRecord,
  jsonText,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { sameJson } from '../core/same-json.ts'

/** A schema, or a node of one, of the small part of JSON Schema that answers are held to. */
export type StepSchema = Readonly<Record<string, unknown>>

/** Leads to a part of an answer, by names and by places in lists; empty for the whole answer. */
type AnswerPath = readonly (string | number)[]

/** One thing that keeps an answer from fitting its schema. */
export type Misfit = {
  readonly path: AnswerPath
  /** What is wrong there, to follow the place in a sentence. */
  readonly problem: string
  /** The property that the part lacks. */
  readonly missing?: string
  /** The part is none of the values that it may be. */
  readonly notAChoice?: true
}

const TYPES = ['string', 'number', 'integer', 'boolean', 'object', 'array', 'null'] as const
export type SchemaType = (typeof TYPES)[number]

const TYPE_NAMES: Readonly<Record<SchemaType, string>> = {
  string: 'a string',
  number: 'a number',
  integer: 'an integer',
  boolean: 'a boolean',
  object: 'an object',
  array: 'a list',
  null: 'null',
}

const NUMBER_BOUNDS = [
  { keyword: 'minimum', words: 'must be at least', holds: (value: number, bound: number) => value >= bound },
  { keyword: 'maximum', words: 'must be at most', holds: (value: number, bound: number) => value <= bound },
  {
    keyword: 'exclusiveMinimum',
    words: 'must be more than',
    holds: (value: number, bound: number) => value > bound,
  },
  {
    keyword: 'exclusiveMaximum',
    words: 'must be less than',
    holds: (value: number, bound: number) => value < bound,
  },
]

/** Deeper than any answer's form goes, and far from where a walk through the nodes would run out of stack. */
const DEEPEST = 100

/** Reads the schema that a step's answer has to fit, or names everything in it that could not be checked. */
export function parseStepSchema(value: unknown): ReadResult<StepSchema> {
  if (!isRecord(value)) return unreadable('The schema is not an object.')
  const problems = value.type === 'object' ? [] : ['The schema\'s root must have type "object".']
  addSchemaProblems(value, 'schema', 0, problems)
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: withHashtagsFree(value) }
}

/** The same schema, but no Post has to have hashtags. Recipes that were stored earlier ask for some. */
export function withHashtagsFree(schema: StepSchema): StepSchema {
  const { properties } = schema
  if (!isRecord(properties)) return schema
  const freed = ([name, node]: [string, unknown]): [string, unknown] => {
    if (!isRecord(node)) return [name, node]
    return [name, name === 'hashtags' && node.minItems ? { ...node, minItems: 0 } : withHashtagsFree(node)]
  }
  return { ...schema, properties: Object.fromEntries(Object.entries(properties).map(freed)) }
}

/** What keeps an answer from fitting a schema, as whole sentences. */
export function checkAgainstSchema(answer: unknown, schema: StepSchema): readonly string[] {
  return misfitsOf(answer, schema).map(({ path, problem }) => `${placeOf(path)} ${problem}`)
}

/** What keeps an answer from fitting a schema, as paths and problems, for callers that word the places themselves. */
export function misfitsOf(answer: unknown, schema: StepSchema): readonly Misfit[] {
  const misfits: Misfit[] = []
  addMisfits(answer, schema, [], misfits)
  return misfits
}

/** The same schema, but none of the texts that it requires may be empty. */
export function withFilledText(schema: StepSchema): StepSchema {
  const { properties, items, required } = schema
  const isRequired = (name: string) => Array.isArray(required) && required.includes(name)
  const filled = ([name, node]: [string, unknown]): [string, unknown] => {
    if (!isRecord(node)) return [name, node]
    const inner = withFilledText(node)
    return [name, isRequired(name) && isFreeText(inner) ? withLeastLength(inner) : inner]
  }
  return {
    ...schema,
    ...(isRecord(properties) && { properties: Object.fromEntries(Object.entries(properties).map(filled)) }),
    ...(isRecord(items) && { items: withFilledText(items) }),
  }
}

export function hasType(value: unknown, type: SchemaType): boolean {
  switch (type) {
    case 'object':
      return isRecord(value)
    case 'array':
      return Array.isArray(value)
    case 'null':
      return value === null
    case 'number':
      return isNumber(value)
    case 'integer':
      return Number.isInteger(value)
    default:
      return typeof value === type
  }
}

export function isSchemaType(value: unknown): value is SchemaType {
  return TYPES.some(type => type === value)
}

function addSchemaProblems(node: StepSchema, where: string, depth: number, problems: string[]): void {
  if (depth > DEEPEST) {
    problems.push(`${where} is nested too deep.`)
    return
  }
  for (const [keyword, setting] of Object.entries(node)) {
    const problem = settingProblem(keyword, setting)
    if (problem !== undefined) problems.push(`${where} ${problem}`)
    else {
      for (const [place, child] of childrenOf(keyword, setting)) {
        if (isRecord(child)) addSchemaProblems(child, `${where}.${place}`, depth + 1, problems)
        else problems.push(`${where}.${place} is not a schema.`)
      }
    }
  }
}

function settingProblem(keyword: string, setting: unknown): string | undefined {
  switch (keyword) {
    case '$schema':
    case 'title':
    case 'description':
    case 'default':
    case 'examples':
    case 'const':
    case 'items':
    case 'additionalProperties':
      return undefined
    case 'type':
      if (isSchemaType(setting) || (isFilledList(setting) && setting.every(isSchemaType))) return undefined
      return `has type ${jsonText(setting)}, which is not ${TYPES.join(', ')} or a list of them.`
    case 'enum':
    case 'anyOf':
      return isFilledList(setting) ? undefined : `has an ${keyword} that is not a list with something in it.`
    case 'properties':
      return isRecord(setting) ? undefined : 'has properties that are not an object.'
    case 'required':
      return areStrings(setting) ? undefined : 'has required that is not a list of property names.'
    case 'minItems':
    case 'maxItems':
    case 'minLength':
    case 'maxLength':
      return isCount(setting) ? undefined : `has ${keyword} ${jsonText(setting)}, which is not a count.`
    case 'minimum':
    case 'maximum':
    case 'exclusiveMinimum':
    case 'exclusiveMaximum':
      return isNumber(setting) ? undefined : `has ${keyword} ${jsonText(setting)}, which is not a number.`
    default:
      return `uses "${keyword}", which Vellora cannot check, so it cannot be used.`
  }
}

/** The nodes that a keyword's setting holds, each with its place in the schema. */
function childrenOf(keyword: string, setting: unknown): readonly (readonly [place: string, node: unknown])[] {
  if (keyword === 'items') return [[keyword, setting]]
  if (keyword === 'additionalProperties') return typeof setting === 'boolean' ? [] : [[keyword, setting]]
  if (keyword === 'anyOf' && Array.isArray(setting)) {
    return setting.map((branch, index) => [`anyOf[${index}]`, branch])
  }
  if (keyword !== 'properties' || !isRecord(setting)) return []
  return Object.entries(setting).map(([name, node]) => [`properties.${name}`, node])
}

/** A path as sentences write it: "captions.x.hashtags[3]". */
function placeOf(path: AnswerPath): string {
  if (path.length === 0) return 'the answer'
  const written = path.map(part => (typeof part === 'number' ? `[${part}]` : `.${part}`)).join('')
  return `"${written.replace(/^\./, '')}"`
}

function addMisfits(value: unknown, node: StepSchema, path: AnswerPath, misfits: Misfit[]): void {
  const addProblem = (problem: string) => misfits.push({ path, problem })
  const types = [node.type].flat().filter(isSchemaType)
  if (types.length > 0 && !types.some(type => hasType(value, type))) {
    addProblem(`is ${describeValue(value)}, not ${types.map(type => TYPE_NAMES[type]).join(' or ')}.`)
    return
  }
  if (Array.isArray(node.enum) && !node.enum.some(known => sameJson(known, value))) {
    misfits.push({ path, problem: `is not one of ${jsonText(node.enum)}.`, notAChoice: true })
  }
  if (Object.hasOwn(node, 'const') && !sameJson(node.const, value))
    addProblem(`is not ${jsonText(node.const)}.`)
  if (Array.isArray(node.anyOf) && !node.anyOf.some(branch => fits(value, branch))) {
    addProblem('matches none of the shapes it may take.')
  }
  if (typeof value === 'string') {
    for (const text of sizeProblems(value.length, node.minLength, node.maxLength, 'character'))
      addProblem(text)
  } else if (typeof value === 'number') {
    for (const { keyword, words, holds } of NUMBER_BOUNDS) {
      const bound = node[keyword]
      if (isNumber(bound) && !holds(value, bound)) addProblem(`${words} ${bound}.`)
    }
  } else if (Array.isArray(value)) {
    for (const text of sizeProblems(value.length, node.minItems, node.maxItems, 'item')) addProblem(text)
    if (!isRecord(node.items)) return
    for (const [index, item] of value.entries()) addMisfits(item, node.items, [...path, index], misfits)
  } else if (isRecord(value)) addMemberMisfits(value, node, path, misfits)
}

function addMemberMisfits(
  value: Readonly<Record<string, unknown>>,
  { properties, required, additionalProperties }: StepSchema,
  path: AnswerPath,
  misfits: Misfit[],
): void {
  for (const name of Array.isArray(required) ? required : []) {
    if (!Object.hasOwn(value, name)) misfits.push({ path, problem: `is missing "${name}".`, missing: name })
  }
  for (const [name, member] of Object.entries(value)) {
    const own = ownValue(fieldsOf(properties), name)
    const node = isRecord(own) ? own : additionalProperties
    if (isRecord(node)) addMisfits(member, node, [...path, name], misfits)
    else if (node === false) misfits.push({ path, problem: `has "${name}", which is not allowed.` })
  }
}

function fits(value: unknown, branch: unknown): boolean {
  return isRecord(branch) && misfitsOf(value, branch).length === 0
}

function sizeProblems(size: number, least: unknown, most: unknown, noun: string): readonly string[] {
  const counted = (count: number) => `${count} ${noun}${count === 1 ? '' : 's'}`
  return [
    ...(isNumber(least) && size < least ? [`must have at least ${counted(least)}.`] : []),
    ...(isNumber(most) && size > most ? [`must have at most ${counted(most)}.`] : []),
  ]
}

function describeValue(value: unknown): string {
  // A number too large to be held has no type of its own.
  return TYPE_NAMES[TYPES.find(type => hasType(value, type)) ?? 'number']
}

function isFreeText({ type, enum: known, ...node }: StepSchema): boolean {
  return type === 'string' && !Array.isArray(known) && !Object.hasOwn(node, 'const')
}

function withLeastLength(node: StepSchema): StepSchema {
  return { ...node, minLength: Math.max(1, isNumber(node.minLength) ? node.minLength : 0) }
}

function isFilledList(value: unknown): value is readonly unknown[] {
  return Array.isArray(value) && value.length > 0
}
