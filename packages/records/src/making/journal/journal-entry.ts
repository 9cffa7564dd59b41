import { AI_ACCOUNTS } from '../../accounts/ai-accounts.ts'
import { fieldsOf, isFilledTextList, isNotNegative, isText, isTime } from '../../core/parsed.ts'
import { needs, oneOf, optional, type Read, resultReaderOf } from '../../core/shape.ts'
import { isSessionId } from '../ai/ai-cli.ts'

type JobId = string | readonly string[]

// What these readers find wrong ends a sentence that names the step, and has no full stop.

/** Something that a step bought. */
export const parseJob = resultReaderOf(
  {
    tool: needs(isText, 'has no tool'),
    credits: needs(isNotNegative, 'has credits that are not a number'),
    /** The names and ids by which the tool knows it. */
    ids: needs(areJobIds, idsProblem),
    /** It was paid for, but what the tool made could not be collected. */
    lost: optional(needs(oneOf([true]), 'has a lost mark that is not true')),
    /** The tool said that it failed: there is nothing to collect, whether or not its credits came back. */
    failed: optional(needs(oneOf([true]), 'has a failed mark that is not true')),
  },
  'is not an object',
)
export type PaidJob = Read<typeof parseJob>

/** The name of the id that marks a job which another Computer bought; its tool is never asked about it. */
export const CARRIED_ON_ID = 'carried_on'

/** A paid order that was sent, and whose answer is not recorded yet. */
export const parseOrdering = resultReaderOf(
  {
    tool: needs(isText, 'has no tool'),
    /** What the account held just before. */
    balance: optional(needs(isNotNegative, 'has a balance that is not a number of credits')),
    at: optional(needs(isTime, 'has a time that is not a time')),
    /** What it costs; of plates, each. */
    price: optional(needs(isNotNegative, 'has a price that is not a number')),
    plates: optional(needs(isFilledTextList, 'has plates that are not a list of names')),
  },
  'is not an object',
)
export type OrderMark = Read<typeof parseOrdering>

/** The session of an AI Account in which a step's next try carries on. */
export const parseAiSession = resultReaderOf(
  {
    account: needs(oneOf(AI_ACCOUNTS), 'has an AI Account that is not Claude or Codex'),
    id: needs(isSessionId, 'has an id that is not a plain id'),
  },
  'is not an object',
)
export type AiSession = Read<typeof parseAiSession>

function areJobIds(value: unknown): value is Readonly<Record<string, JobId>> {
  const ids = Object.values(fieldsOf(value))
  return ids.length > 0 && ids.every(isJobId)
}

function idsProblem(value: unknown): string {
  const wrong = Object.entries(fieldsOf(value)).find(([, id]) => !isJobId(id))
  return wrong ? `has an id "${wrong[0]}" that is not text or a list of text` : 'has no ids'
}

function isJobId(value: unknown): value is JobId {
  return isText(value) || isFilledTextList(value)
}
