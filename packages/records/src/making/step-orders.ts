import { fieldsOf } from '../core/parsed.ts'
import { addSpent, type SpentByTool } from '../costs/spent-by-tool.ts'
import {
  CARRIED_ON_ID,
  type OrderMark,
  type PaidJob,
  parseJob,
  parseOrdering,
} from './journal/journal-entry.ts'
import type { JournalEntry, StepJournal } from './journal/step-journal.ts'

/** What a step that did not end has ordered. Who ordered it can collect it on another of their Computers. */
export type StepOrders = { readonly jobs?: readonly PaidJob[]; readonly ordering?: OrderMark }

export function stepOrdersOf({ state, jobs = [], ordering }: JournalEntry): StepOrders | undefined {
  const own = jobs.filter(({ ids }) => !Object.hasOwn(ids, CARRIED_ON_ID))
  return state === 'done' ? undefined : someOrders(own, ordering)
}

/** The steps that have yet to end, and ordered something. */
export function stepsWithOrders({ steps }: Pick<StepJournal, 'steps'>): readonly string[] {
  return Object.entries(steps).flatMap(([id, entry]) => (stepOrdersOf(entry) ? [id] : []))
}

/** Whether a step has yet to collect what it ordered of a tool. */
export function hasOpenOrder({ steps }: StepJournal, tool: string): boolean {
  return Object.values(steps).some(entry => isOwed(entry, tool))
}

/** Whether a tool has yet to hand over what a step ordered of it. */
export function isOwed(entry: JournalEntry, tool: string): boolean {
  const { jobs = [], ordering } = stepOrdersOf(entry) ?? {}
  const isOpen = (job: PaidJob) => job.tool === tool && job.credits > 0 && !job.failed && !job.lost
  return ordering?.tool === tool || jobs.some(isOpen)
}

/** What does not read is left out. */
export function readStepOrders(value: unknown): StepOrders | undefined {
  const { jobs, ordering } = fieldsOf(value)
  const read = Array.isArray(jobs) ? Array.from(jobs, parseJob) : []
  const mark = parseOrdering(ordering)
  return someOrders(
    read.flatMap(job => (job.ok ? job.value : [])),
    mark.ok ? mark.value : undefined,
  )
}

/** Whether somebody else would pay for the same a second time. */
export function mayBePaid({ jobs = [], ordering }: StepOrders): boolean {
  return ordering !== undefined || jobs.some(({ credits, failed }) => credits > 0 && !failed)
}

/** What was spent, with what those orders cost. */
export function withOrders(spent: SpentByTool, ordered: Readonly<Record<string, JournalEntry>>): SpentByTool {
  const jobs = Object.values(ordered).flatMap(entry => entry.jobs ?? [])
  return jobs.reduce((sum, { tool, credits }) => addSpent(sum, tool, credits), spent)
}

function someOrders(jobs: readonly PaidJob[], ordering: OrderMark | undefined): StepOrders | undefined {
  if (jobs.length === 0 && !ordering) return undefined
  return { ...(jobs.length > 0 && { jobs }), ...(ordering && { ordering }) }
}
