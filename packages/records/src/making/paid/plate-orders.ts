import { isNotBlank, isNumber, isRecord, recordsIn } from '../../core/parsed.ts'
import { rounded } from '../../core/rounding.ts'
import { isRateLimit } from '../ai/rate-limit.ts'
import { creditCapReached } from './cost-approval.ts'

/** The most Higgsfield plates that one step has painted at a time. */
export const HIGGSFIELD_JOBS_AT_ONCE = 8

export const FIRST_PAUSE_MS = 5000
export const LONGEST_PAUSE_MS = 60_000

/** So that room for 2.9999999999 plates, which a division may give, is room for 3. */
const DIVISION_SLACK = 1e-9

export type PlateOrderFacts = {
  readonly waiting: number
  readonly inFlight: number
  /** What the Post has spent on Higgsfield. */
  readonly spent: number
  /** What one plate costs. */
  readonly price: number
  readonly cap: number
  /** How many may be in flight. */
  readonly limit?: number
  /** The total that the Maker agreed to. */
  readonly approved?: number | undefined
  /** How much of the cap is there for fixes only. */
  readonly fixes?: number | undefined
}

export type PlateOrderDecision =
  /** How many to order now; nothing while enough are in flight. */
  | { readonly count: number }
  /** Not one more plate fits under the Credit cap, as this sentence says. */
  | { readonly capReached: string }
  /** The cap has room for so many of the waiting plates, and the agreed total for none. */
  | { readonly needsApproval: { readonly plates: number; readonly extra: number } }

/** What became of one plate of an order. */
export type SubmittedPlate =
  | { readonly kind: 'job'; readonly jobId: string }
  /** Too much was asked at once; it may be ordered again later. */
  | { readonly kind: 'refused'; readonly why: string }
  | { readonly kind: 'rejected'; readonly why: string }
  /** The answer says nothing of it. */
  | { readonly kind: 'unclear' }

type Entry = Readonly<Record<string, unknown>>

export function howManyToOrder({
  waiting,
  inFlight,
  spent,
  price,
  cap,
  limit = HIGGSFIELD_JOBS_AT_ONCE,
  approved,
  fixes,
}: PlateOrderFacts): PlateOrderDecision {
  if (waiting <= 0) return { count: 0 }
  const underCap = roomUnder(cap, spent, price)
  if (underCap < 1) {
    return { capReached: creditCapReached({ spent, cap, price, call: 'plate', fixes }) }
  }
  // Nobody can say OK to nothing, so plates that cost nothing go on.
  const isFree = rounded(price) <= 0
  const underApproved = approved === undefined || isFree ? Infinity : roomUnder(approved, spent, price)
  if (underApproved < 1) {
    const plates = Math.min(waiting, underCap)
    return { needsApproval: { plates, extra: rounded(plates * price) } }
  }
  return { count: Math.min(waiting, Math.max(0, limit - inFlight), underCap, underApproved) }
}

/** How long to wait after so many refused orders in a row. */
export function pauseAfterRefusals(refusals: number): number {
  return Math.min(FIRST_PAUSE_MS * 2 ** (Math.max(1, refusals) - 1), LONGEST_PAUSE_MS)
}

/** Reads the answer to an order, one fate for each plate that was ordered. */
export function readSubmittedPlates(answer: unknown, ordered: readonly number[]): readonly SubmittedPlate[] {
  const entries = recordsIn(isRecord(answer) ? answer.jobs : undefined)
  return ordered.map(index => submittedPlate(entries.find(entry => entry.index === index)))
}

function submittedPlate(entry: Entry | undefined): SubmittedPlate {
  if (!entry) return { kind: 'unclear' }
  if (isNotBlank(entry.job_id)) return { kind: 'job', jobId: entry.job_id }
  return { kind: isRefusedEntry(entry) ? 'refused' : 'rejected', why: whyNoJob(entry) }
}

/** How many whole plates the rest of a total pays for. */
function roomUnder(total: number, spent: number, price: number): number {
  const left = rounded(total - spent)
  const each = rounded(price)
  if (each <= 0) return left >= 0 ? Infinity : 0
  return Math.floor(left / each + DIVISION_SLACK)
}

function whyNoJob({ error, message, reason, status }: Entry): string {
  const reasons = [isRecord(error) ? error.message : error, message, reason, status]
  return String(reasons.find(words => isNotBlank(words) || isNumber(words)) ?? 'it gave no reason')
}

function isRefusedEntry({ error, message, reason, status, code }: Entry): boolean {
  const inner = isRecord(error) ? error : {}
  const codes = [status, code, inner.status, inner.code]
  if (codes.some(value => value === 429 || value === '429')) return true
  return [error, inner.message, message, reason, status].some(
    words => typeof words === 'string' && isRateLimit(words),
  )
}
