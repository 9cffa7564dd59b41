import type { Fix } from '@vellora/records/checks/check-fixes.ts'
import { isCostTool } from '@vellora/records/costs/cost-tools.ts'
import { addAiUse } from '@vellora/records/making/ai-use.ts'
import { spentOnTool } from '@vellora/records/making/cost-approval.ts'
import type { PaidJob } from '@vellora/records/making/journal-entry.ts'
import { noteForStep, repaintForStep } from '@vellora/records/making/journal-notes.ts'
import type { JournalEntry } from '@vellora/records/making/step-journal.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { roundCaps } from './fix-room.ts'
import { type TryProgress, tryProgress } from './run-progress.ts'
import { entryOf, type RunState, withEntry } from './run-state.ts'
import { inPostFolder, runStep } from './run-step.ts'
import type { StepContext, StepExecutor } from './run-types.ts'
import { type CostHold, stepCost } from './step-cost.ts'
import { CostApprovalNeeded, CreditCapReached, type StepFailure } from './step-failures.ts'
import { measureStepSize } from './step-size.ts'

/** How one try of a step ended. */
export type StepTry = {
  /** Nothing when the step is done. */
  readonly failure: StepFailure | undefined
  readonly entry: JournalEntry
  /** It may have paid for something, so that only the Member may have the step tried again. */
  readonly mayHavePaid: boolean
  readonly progress: TryProgress
}

type Entry = JournalEntry | undefined

/** Tries a step once, with the journal written before it, whenever it records something, and after it. */
export async function tryStep(run: RunState, position: number, step: Step, executor: StepExecutor): Promise<StepTry> {
  const earlier = entryOf(run.journal(), step.id)
  const isCarriedOn = earlier !== undefined && earlier.state !== 'done'
  const startedAt = (isCarriedOn && earlier.startedAt) || new Date(run.clock.now()).toISOString()
  const workedBefore = (isCarriedOn && earlier.activeMs) || 0
  const earlierJobs = earlier?.jobs ?? []

  const change = (changed: (entry: JournalEntry) => Partial<JournalEntry>) =>
    run.change(journal => {
      const entry = entryOf(journal, step.id) ?? begun
      return withEntry(journal, step.id, inOrder({ ...entry, ...changed(entry) }))
    })
  const begun: JournalEntry = {
    state: 'running',
    attempts: (earlier?.attempts ?? 0) + 1,
    jobs: earlierJobs,
    ordering: earlier?.ordering,
    grok: earlier?.grok,
    aiSession: earlier?.aiSession,
    startedAt,
    activeMs: workedBefore,
    aiUse: isCarriedOn ? earlier.aiUse : undefined,
  }
  await run.change(journal => withEntry(journal, step.id, inOrder(begun)))

  const progress = tryProgress(run, position, { startedAt, workedBefore })
  progress.started()
  const failure = await runStep(step, run.folder, executor, run.signal, {
    ...given(run, step, earlier),
    ...recorders(change, progress),
  })
  await run.written()
  const activeMs = progress.stop()
  const size = entryOf(run.journal(), step.id)?.size ?? (failure ? undefined : await measured(run, step))
  await change(entry => ({
    state: failure ? 'failed' : 'done',
    error: failure?.error,
    jobs: failure?.lostJob ? entry.jobs?.map(job => markLost(job, failure.lostJob)) : entry.jobs,
    ordering: failure && entry.ordering,
    aiSession: failure && step.kind === 'ai' ? (failure.usage?.session ?? entry.aiSession) : undefined,
    activeMs,
    size,
  }))
  const entry = entryOf(run.journal(), step.id) ?? begun
  const mayHavePaid = (entry.jobs ?? []).length > earlierJobs.length || entry.ordering !== undefined
  return { failure, entry, mayHavePaid, progress }
}
