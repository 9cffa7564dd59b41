import { isRecord } from './parsed.ts'

/**
 * An expression that calls a function in a web page. Nothing can be imported there: the function and those it is handed
 * go as their source, all else as JSON. So each uses nothing but the page and what it is handed.
 */
export function pageScript<Given extends readonly unknown[]>(
  run: (...given: Given) => unknown,
  ...given: Given
): string {
  return `(${run})(${given.map(sourceOf).join(', ')})`
}

function sourceOf(value: unknown): string {
  if (typeof value === 'function') return String(value)
  if (!isRecord(value)) return JSON.stringify(value)
  const fields = Object.entries(value).map(([name, field]) => `${JSON.stringify(name)}: ${sourceOf(field)}`)
  return `{ ${fields.join(', ')} }`
}
