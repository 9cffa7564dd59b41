import { capitalised } from '../../core/capitalised.ts'
import { isRecord } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'

/** How deep in a value lists and records are still shown. */
const MOST_LEVELS = 6

const NAMED: ReadonlyMap<string, string> = new Map([
  ['key_word', 'Main key word'],
  ['youtube_description', 'YouTube description'],
])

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

/** Any value that a step wrote, as the text of its card. */
export function plainText(value: unknown): string {
  return linesOf(value, 0).join('\n')
}

function linesOf(value: unknown, level: number): readonly string[] {
  if (isScalar(value)) return scalarLines(value)
  if (level >= MOST_LEVELS) return [t('More detail than the card can show.')]
  if (Array.isArray(value)) return listLines(Array.from(value), level)
  return isRecord(value) ? recordLines(value, level) : [String(value)]
}

function scalarLines(value: unknown): readonly string[] {
  if (value === null || value === undefined) return [t('None')]
  if (typeof value === 'boolean') return [value ? t('Yes') : t('No')]
  return String(value).split(/\r?\n/)
}

function listLines(items: readonly unknown[], level: number): readonly string[] {
  if (items.length === 0) return [t('None')]
  if (!items.every(isScalar)) {
    return items.flatMap((item, place) => led(linesOf(item, level + 1), `${place + 1}. `))
  }
  if (!items.some(item => typeof item === 'string')) return [items.flatMap(scalarLines).join(', ')]
  return items.length === 1 ? items.flatMap(scalarLines) : items.flatMap(item => led(scalarLines(item), '• '))
}

function recordLines(value: Readonly<Record<string, unknown>>, level: number): readonly string[] {
  const fields = Object.entries(value)
  if (fields.length === 0) return [t('None')]
  return fields.flatMap(([key, field]) => {
    const label = fieldLabel(key)
    const lines = linesOf(field, level + 1)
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
