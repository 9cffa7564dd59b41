import { ownValue } from '../core/own-value.ts'
import { isRecord } from '../core/parsed.ts'
import { textUpTo } from '../core/shape.ts'

/** What was answered "Not now", by the id of the Page or the Pipeline, oldest first. */
export type NotNowRecord = Readonly<Record<string, readonly string[]>>

export const NOT_NOW_ID_LENGTH = 100
const isNotNowId = textUpTo(NOT_NOW_ID_LENGTH)
export const NOT_NOW_PER_PAGE = 100

/** What is sound of a stored record. */
export function parseNotNow(value: unknown): NotNowRecord {
  if (!isRecord(value)) return {}
  const lists = Object.entries(value).map(([id, list]) => [id, answersIn(list)] as const)
  return Object.fromEntries(lists.filter(([id, answers]) => isNotNowId(id) && answers.length > 0))
}

export function notNowOf(record: NotNowRecord, id: string): readonly string[] {
  return ownValue(record, id) ?? []
}

/** The record with one more answer; the very same record when nothing changes. */
export function withNotNow(record: NotNowRecord, id: string, answer: string): NotNowRecord {
  const answers = notNowOf(record, id)
  if (!isNotNowId(id) || !isNotNowId(answer) || answers.includes(answer)) return record
  return { ...record, [id]: [...answers, answer].slice(-NOT_NOW_PER_PAGE) }
}

function answersIn(list: unknown): readonly string[] {
  if (!Array.isArray(list)) return []
  return [...new Set(list.filter(isNotNowId))].slice(-NOT_NOW_PER_PAGE)
}
