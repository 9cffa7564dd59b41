/*
 * Brings the job lists of Higgsfield's answers, which vary in form, to one shape. The list is
 * looked up first, then each entry is read by itself, and details that are missing become null or
 * "unknown".
 */
import { fieldsOf, isPositive, isRecord, isText, type ReadResult, unreadable } from '../../core/parsed.ts'

/** A job of a tool's account, as the tool lists it. */
export type RecentJob = {
  readonly id: string
  /** The tool's own word. */
  readonly status: string
  readonly model: string | null
  readonly prompt: string | null
  readonly at: string | null
}

const LISTS = ['generations', 'jobs', 'items', 'results', 'data']
const TIMES = ['created_at', 'createdAt', 'created', 'submitted_at', 'started_at']
/** A smaller number counts seconds, not milliseconds. */
const LEAST_MS = 100_000_000_000

export function readRecentHiggsfieldJobs(answer: unknown): ReadResult<readonly RecentJob[]> {
  const fields = fieldsOf(answer)
  // The answer may itself be the list; otherwise the first array in the order of `LISTS` wins,
  // even an empty one.
  const list = [answer, ...LISTS.map(name => fields[name])].find(Array.isArray)
  if (!list) return unreadable("Higgsfield's answer did not hold a list of jobs.")
  // Entries without a text `id` are dropped without failing the rest.
  return { ok: true, value: list.flatMap(entry => jobOf(entry) ?? []) }
}

function jobOf(value: unknown): RecentJob | undefined {
  if (!isRecord(value) || !isText(value.id)) return undefined
  const params = fieldsOf(value.params)
  return {
    id: value.id,
    status: isText(value.status) ? value.status : 'unknown',
    model: [value.model, params.model].find(isText) ?? null,
    prompt: [params.prompt, value.prompt].find(isText) ?? null,
    at: TIMES.map(name => timeOf(value[name])).find(isText) ?? null,
  }
}

function timeOf(value: unknown): string | undefined {
  const moment = isPositive(value) && value < LEAST_MS ? value * 1000 : value
  // NaN gives an invalid date, so a zero, null or unparsable time returns undefined and `jobOf`
  // tries the next name.
  const date = new Date(isPositive(moment) || typeof moment === 'string' ? moment : Number.NaN)
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString()
}
