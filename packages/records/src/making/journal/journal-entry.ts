import { AI_ACCOUNTS, type AiAccount } from '../../accounts/ai-accounts.ts'
import {
  isFilledTextList,
  isNotNegative,
  isOneOf,
  isRecord,
  isText,
  isTime,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { isSessionId } from '../ai/ai-cli.ts'

type JobId = string | readonly string[]

/** Something that a step bought. */
export type PaidJob = {
  readonly tool: string
  /** The names and ids by which the tool knows it. */
  readonly ids: Readonly<Record<string, JobId>>
  readonly credits: number
  /** It was paid for, but what the tool made could not be collected. */
  readonly lost?: true
}

/** The name of the id that marks a job which another Computer bought; its tool is never asked about it. */
export const CARRIED_ON_ID = 'carried_on'

/** A paid order that was sent, and whose answer is not recorded yet. */
export type OrderMark = {
  readonly tool: string
  /** What the account held just before. */
  readonly balance?: number
  readonly at?: string
  readonly plates?: readonly string[]
}

/** The session of an AI Account in which a step's next try carries on. */
export type AiSession = { readonly account: AiAccount; readonly id: string }

// What these readers find wrong ends a sentence that names the step, and has no full stop.

export function parseJob(value: unknown): ReadResult<PaidJob> {
  if (!isRecord(value)) return unreadable('is not an object')
  const { tool, ids, credits, lost } = value
  if (!isText(tool)) return unreadable('has no tool')
  if (!isNotNegative(credits)) return unreadable('has credits that are not a number')
  if (!isRecord(ids) || Object.keys(ids).length === 0) return unreadable('has no ids')
  if (!areJobIds(ids)) {
    const wrong = Object.keys(ids).find(name => !isJobId(ids[name]))
    return unreadable(`has an id "${wrong}" that is not text or a list of text`)
  }
  if (lost !== undefined && lost !== true) return unreadable('has a lost mark that is not true')
  return { ok: true, value: { tool, ids, credits, ...(lost && { lost }) } }
}

export function parseOrdering(value: unknown): ReadResult<OrderMark> {
  if (!isRecord(value)) return unreadable('is not an object')
  const { tool, balance, at, plates } = value
  if (!isText(tool)) return unreadable('has no tool')
  if (balance !== undefined && !isNotNegative(balance)) {
    return unreadable('has a balance that is not a number of credits')
  }
  if (at !== undefined && !isTime(at)) return unreadable('has a time that is not a time')
  if (plates !== undefined && !isFilledTextList(plates)) {
    return unreadable('has plates that are not a list of names')
  }
  return {
    ok: true,
    value: {
      tool,
      ...(balance !== undefined && { balance }),
      ...(at !== undefined && { at }),
      ...(plates && { plates }),
    },
  }
}

export function parseAiSession(value: unknown): ReadResult<AiSession> {
  if (!isRecord(value)) return unreadable('is not an object')
  const { account, id } = value
  if (!isOneOf(AI_ACCOUNTS, account)) return unreadable('has an AI Account that is not Claude or Codex')
  return isSessionId(id)
    ? { ok: true, value: { account, id } }
    : unreadable('has an id that is not a plain id')
}

function areJobIds(ids: Readonly<Record<string, unknown>>): ids is PaidJob['ids'] {
  return Object.values(ids).every(isJobId)
}

function isJobId(value: unknown): value is JobId {
  return isText(value) || isFilledTextList(value)
}
