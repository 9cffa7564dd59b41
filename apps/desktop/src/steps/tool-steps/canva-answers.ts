/** Canva's answers have no fixed shape, so each reader searches the whole answer for what it needs. */
import { type Fields, isRecord, isString, isText } from '@vellora/records/core/parsed.ts'

export type TextElement = { readonly locator: string; readonly text: string }

export const TEMPLATE_ID = /^BTM[\w-]+$/
const DESIGN_ID = /^D[\w-]{10}$/
const MOST_DEPTH = 6
const ADDRESS_KEYS = ['url', 'urls', 'download_url', 'download_urls', 'downloadUrl']

/** The template of that name, else the first one. */
export function templateIdIn(answer: unknown, name: string): string | undefined {
  const plain = (text: string) => text.trim().toLowerCase()
  const templates = recordsUnder(answer).flatMap(record => {
    const id = idIn(record, ['brand_template_id', 'brandTemplateId', 'id'], TEMPLATE_ID)
    return id === undefined ? [] : { id, name: [record.name, record.title].find(isString) ?? '' }
  })
  return (templates.find(template => plain(template.name) === plain(name)) ?? templates[0])?.id
}

export function designIdIn(answer: unknown): string | undefined {
  return recordsUnder(answer)
    .map(record => idIn(record, ['design_id', 'designId', 'id'], DESIGN_ID))
    .find(isText)
}

export function textUnder(answer: unknown, keys: readonly string[]): string | undefined {
  return valuesUnder(answer, keys).find(isText)
}

/** An answer without a list of pages is one page. */
export function textElementsByPage(answer: unknown): readonly (readonly TextElement[])[] {
  const pages = valuesUnder(answer, ['pages']).find(
    (value): value is readonly unknown[] => Array.isArray(value) && value.length > 0,
  )
  return (pages ?? [answer]).map(textElementsOf)
}

export function addressesIn(answer: unknown): readonly string[] {
  const texts = valuesUnder(answer, ADDRESS_KEYS).flat().filter(isString)
  return [...new Set(texts.filter(text => /^https?:\/\//i.test(text)))]
}

function textElementsOf(page: unknown): readonly TextElement[] {
  const elements = new Map<string, TextElement>()
  for (const { locator_id, locatorId, text } of recordsUnder(page)) {
    const locator = [locator_id, locatorId].find(isText)
    if (locator !== undefined && isString(text) && !elements.has(locator))
      elements.set(locator, { locator, text })
  }
  return [...elements.values()]
}

function idIn(record: Fields, keys: readonly string[], form: RegExp): string | undefined {
  return keys
    .map(key => record[key])
    .filter(isString)
    .find(text => form.test(text))
}

function valuesUnder(answer: unknown, keys: readonly string[]): readonly unknown[] {
  return recordsUnder(answer).flatMap(record => keys.map(key => record[key]))
}

/** Depth first. Each record or list counts as a level. */
function recordsUnder(value: unknown, depth = 0): readonly Fields[] {
  if (depth > MOST_DEPTH) return []
  const below = (values: readonly unknown[]) => values.flatMap(inner => recordsUnder(inner, depth + 1))
  if (Array.isArray(value)) return below(value)
  return isRecord(value) ? [value, ...below(Object.values(value))] : []
}
