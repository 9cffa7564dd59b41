import { isRecord } from '../../core/parsed.ts'

/** Neither "f**k" nor a power in a formula is bold. */
const BOLD = /(?<![\p{L}\p{N}*])\*\*(?=\S)([^*\n]+)(?<=\S)\*\*(?![\p{L}\p{N}*])/gu
const HEADING = /^#{2,6}[ \t]+/gm

/** An answer whose texts have none of the Markdown that AIs write by habit: it would be drawn and posted as it is. */
export function plainAnswer(answer: unknown): unknown {
  if (typeof answer === 'string') return answer.replace(HEADING, '').replace(BOLD, '$1')
  if (Array.isArray(answer)) return answer.map(plainAnswer)
  if (!isRecord(answer)) return answer
  return Object.fromEntries(Object.entries(answer).map(([name, value]) => [name, plainAnswer(value)]))
}
