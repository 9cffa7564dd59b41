import { capitalised } from '../../core/capitalised.ts'
import { ownValue } from '../../core/own-value.ts'
import { fieldsOf, isRecord } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import type { StepSchema } from '../../recipes/answer-schema.ts'

/** How deep in a value lists and records are still shown. */
const MOST_LEVELS = 6

/** What a key or a chosen value is called where its own words would not do. */
const NAMED: ReadonlyMap<string, string> = new Map([
  ['key_word', 'Main key word'],
  ['youtube_description', 'YouTube description'],
  ['cta', 'Call to action'],
  ['start_word', 'First word'],
  ['extrude', '3D letters'],
  ['clay', 'Clay red'],
  ['cobalt', 'Cobalt blue'],
  ['orchid', 'Orchid pink'],
  ['deep_blue', 'Deep blue'],
  ['ink_coral', 'Ink and coral'],
  ['paper_ink', 'Paper and ink'],
  ['forest_lime', 'Forest and lime'],
  ['gadget', 'Gadgets'],
  ['wellness', 'Health and wellness'],
  ['wanderer', 'The wanderer'],
])
/** Some of these words are said of other things, too. */
const ON_CARD = { sense: 'card' }
const ID = /^[a-z\d]+(_[a-z\d]+)*$/

/** What a card calls a field of a step's result: "key_words" is "Key words". */
export function fieldLabel(key: string): string {
  const named = NAMED.get(key)
  if (named !== undefined) return named
  const words = key
    .replace(/([a-z\d])([A-Z])/g, '$1 $2')
    .replace(/[_-]+/g, ' ')
    .trim()
    .toLowerCase()
  return capitalised(words)
}

/** A field's label in the window's language. */
export function cardLabel(label: string): string {
  return t(label, ON_CARD)
}

/** One of the values that the AI chooses from, as a person reads it: "ink_coral" is "Ink and coral". */
export function choiceName(value: string): string {
  return ID.test(value) ? cardLabel(fieldLabel(value)) : value
}

/** Any value that a step wrote to fit a schema, as the text of its card. */
export function plainText(value: unknown, schema: StepSchema = {}): string {
  return linesOf(value, schema, 0).join('\n')
}

function linesOf(value: unknown, schema: StepSchema, level: number): readonly string[] {
  const isChosen = typeof value === 'string' && Array.isArray(schema.enum) && schema.enum.includes(value)
  if (isChosen) return [choiceName(value)]
  if (isScalar(value)) return scalarLines(value)
  if (level >= MOST_LEVELS) return [t('More detail than the card can show.')]
  if (Array.isArray(value)) return listLines(Array.from(value), fieldsOf(schema.items), level)
  return isRecord(value) ? recordLines(value, fieldsOf(schema.properties), level) : [String(value)]
}

function scalarLines(value: unknown): readonly string[] {
  if (value === null || value === undefined) return [t('None')]
  if (typeof value === 'boolean') return [value ? t('Yes') : t('No')]
  return (typeof value === 'number' ? String(Number(value.toFixed(2))) : String(value)).split(/\r?\n/)
}

function listLines(items: readonly unknown[], schema: StepSchema, level: number): readonly string[] {
  if (items.length === 0) return [t('None')]
  if (!items.every(isScalar)) {
    return items.flatMap((item, place) => led(linesOf(item, schema, level + 1), `${place + 1}. `))
  }
  if (!items.some(item => typeof item === 'string')) return [items.flatMap(scalarLines).join(', ')]
  return items.length === 1 ? items.flatMap(scalarLines) : items.flatMap(item => led(scalarLines(item), '• '))
}

function recordLines(
  value: Readonly<Record<string, unknown>>,
  schemas: StepSchema,
  level: number,
): readonly string[] {
  const fields = Object.entries(value)
  if (fields.length === 0) return [t('None')]
  return fields.flatMap(([key, field]) => {
    const label = cardLabel(fieldLabel(key))
    const lines = linesOf(field, fieldsOf(ownValue(schemas, key)), level + 1)
    const isPlain = isScalar(field) || (Array.isArray(field) && field.every(isScalar))
    return isPlain && lines.length === 1
      ? [`${label}: ${lines[0]}`]
      : [`${label}:`, ...lines.map(line => indented(line, '  '))]
  })
}

/** The lines of one item, its mark before the first and as much room before the others. */
function led(lines: readonly string[], mark: string): readonly string[] {
  return lines.map((line, place) => indented(line, place === 0 ? mark : ' '.repeat(mark.length)))
}

function indented(line: string, lead: string): string {
  return line === '' ? '' : lead + line
}

function isScalar(value: unknown): boolean {
  return value === null || typeof value !== 'object'
}
