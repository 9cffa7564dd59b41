import { oneLine } from '../../core/line-fitting.ts'
import { isTime } from '../../core/parsed.ts'
import { rounded } from '../../core/rounding.ts'
import { t } from '../../core/words.ts'
import { COST_TOOL_NAMES, type CostTool } from '../../costs/cost-tools.ts'
import type { RecentJob } from './higgsfield-recent-jobs.ts'

/** How far this Computer's clock and a tool's may be apart. */
export const SKEW_MS = 2 * 60_000

export const ORDER_AGAIN_LABEL = 'Order again anyway'

/** What a balance says about an order whose answer never came. */
export type OrderingVerdict =
  | { readonly kind: 'nothing_charged' }
  /** Only the tool's recent jobs can tell. */
  | { readonly kind: 'look_in_history'; readonly reason: 'lower' | 'higher' | 'unknown' }

export type WantedJob = { readonly prompt: string; readonly model: string | null }
export type JobMatch<Wanted extends WantedJob> = { readonly wanted: Wanted; readonly recent: RecentJob }

const DEAD_STATUS = /^(?:failed|failure|error|errored|rejected|nsfw|blocked|cancel+ed)$/i

const OUT_OF_CREDITS = [
  /\b(?:insufficient|not\s+enough|no|low)\s+(?:\w+\s+)?(?:credits?|balance|funds)\b/i,
  /\bout\s+of\s+(?:\w+\s+)?credits?\b/i,
  /\bcredits?\s+(?:(?:are|is|ha(?:ve|s)\s+been)\s+)?(?:exhausted|depleted|used\s+up)\b/i,
  /\bbalance\s+(?:is\s+)?(?:too\s+low|empty|zero|insufficient)\b/i,
  /\bquota[ _-]?exceeded\b/i,
  /\bexceeds?\s+(?:your|the)\s+(?:\w+\s+)?quota\b/i,
  /\bpayment[ _-]?required\b/i,
  // The status, not an amount or a page.
  /(?:^\s*|\b(?:status|code|error|http|answered)[\s:=]*|[([]\s*)402(?!\w|\.\d)/i,
]

/** The note beside the button that orders again. */
export function orderAgainNote(tool: CostTool): string {
  return t('{tool} charges for it again if it made the first.', { tool: COST_TOOL_NAMES[tool] })
}

/** Whether a tool's own words say that its account has no money left. */
export function saysOutOfCredits(text: string): boolean {
  return OUT_OF_CREDITS.some(words => words.test(text))
}

export function judgeOrdering(before: number | undefined, now: number | null): OrderingVerdict {
  if (before === undefined || now === null) return { kind: 'look_in_history', reason: 'unknown' }
  const change = rounded(now) - rounded(before)
  if (change === 0) return { kind: 'nothing_charged' }
  return { kind: 'look_in_history', reason: change < 0 ? 'lower' : 'higher' }
}

/** Finds the job that each wanted one became; null unless every one is found beyond doubt. */
export function matchRecentJobs<Wanted extends WantedJob>(
  wanted: readonly Wanted[],
  recent: readonly RecentJob[],
  orderedAt: string | undefined,
): readonly JobMatch<Wanted>[] | null {
  if (wanted.length === 0 || !isTime(orderedAt)) return null
  const from = Date.parse(orderedAt) - SKEW_MS
  const left = new Set(recent.filter(job => isAlive(job) && isTime(job.at) && Date.parse(job.at) >= from))
  const matches: JobMatch<Wanted>[] = []
  for (const job of wanted) {
    const [match, ...others] = [...left].filter(made => isSameJob(job, made))
    if (!match || others.length > 0) return null
    left.delete(match)
    matches.push({ wanted: job, recent: match })
  }
  return matches
}

function isAlive({ status }: RecentJob): boolean {
  return !DEAD_STATUS.test(status)
}

function isSameJob(wanted: WantedJob, made: RecentJob): boolean {
  const isSameModel = wanted.model === null || made.model === null || wanted.model === made.model
  return isSameModel && made.prompt !== null && oneLine(made.prompt) === oneLine(wanted.prompt)
}
