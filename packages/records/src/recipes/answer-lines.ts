import { isRecord, isText } from '../core/parsed.ts'

/** The lines of text in an AI step's answer, whether it is a list, a text or a record around one of them. */
export function answerLines(answer: unknown): readonly string[] | undefined {
  if (Array.isArray(answer)) return linesOf(answer)
  if (typeof answer === 'string') return linesOf([answer])
  if (!isRecord(answer)) return undefined
  const lists = Object.values(answer).filter(value => Array.isArray(value))
  const [only] = lists
  if (only && lists.length === 1) return linesOf(only)
  return isText(answer.text) ? linesOf([answer.text]) : undefined
}

/** One line an item; an item without a line makes the whole list unusable. */
function linesOf(items: readonly unknown[]): readonly string[] | undefined {
  const lines = Array.from(items, lineOf).filter(line => line !== undefined)
  return lines.length > 0 && lines.length === items.length ? lines : undefined
}

function lineOf(item: unknown): string | undefined {
  if (typeof item === 'string') return item.trim() || undefined
  if (!isRecord(item)) return undefined
  if (isText(item.text)) return lineOf(item.text)
  const texts = Object.values(item).filter(isText)
  return texts.length === 1 ? lineOf(texts[0]) : undefined
}
