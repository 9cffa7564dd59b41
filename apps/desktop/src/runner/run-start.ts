import {
  endAiUsagePause,
  firstUnfinishedStep,
  forgetLostOrder,
  keepAiUsagePause,
  redoStarted,
  startWaitingFix,
} from '@vellora/records/making/journal/journal-changes.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import { REDO_ROUTE_STEP } from '@vellora/records/making/redo/redo-route.ts'
import { afterChecks, refindFix } from './after-checks.ts'
import { finishPuttingBack } from './fix-rounds.ts'
import { keepBefore } from './kept-before.ts'
import { keepWords } from './last-answers.ts'
import { sendBackForPerson } from './redo-start.ts'
import { runEnd } from './run-end.ts'
import { entryOf, type RunState } from './run-state.ts'
import { exists, inPostFolder } from './run-step.ts'
import type { RunResult, StartRedo } from './run-types.ts'
import { AiUsageWait } from './step-failures.ts'

const REFUSALS = {
  other_fix_waiting:
    'That is not the fix that waits now: it was made already, and the Checks kept another. Nothing was made.',
  no_fix_waiting: 'No fix waits to be made: it was made already, or the Post passed. Nothing was made.',
} as const satisfies Readonly<Record<NonNullable<RunResult['notStarted']>['refusal'], string>>

/** Does what was asked of this making before its first step. Returns the result of a run that ends here. */
export async function startRun(run: RunState): Promise<RunResult | undefined> {
  const { materials, startFix, startRedo, orderAgain } = run.options
  const isFirst = Object.keys(run.journal().steps).length === 0 && !startFix && !startRedo
  const needs = isFirst ? (await materials?.(run.signal))?.needsLine : undefined
  if (needs) return { ok: false, steps: [], needs }

  await finishPuttingBack(run)
  if (run.journal().aiUsagePause) await run.change(endAiUsagePause)
  if (startFix !== undefined) {
    const refused = await startPressedFix(run, startFix)
    if (refused) return refused
  }
  if (startRedo && !redoStarted(run.journal(), startRedo.id)) {
    const ended = await startForPerson(run, startRedo)
    if (ended) return ended
  }
  await bringRemade(run)
  // Last: a Post that is sent back forgets the count, and the next start would take this making's order for lost.
  if (orderAgain && (run.journal().orderedAgain ?? 0) < orderAgain.retry) {
    const { step, retry } = orderAgain
    await run.change(journal => ({ ...forgetLostOrder(journal, step), orderedAgain: retry }))
  }
  return undefined
}

/** What another Computer finished of this remake is paid for: it is not made again. */
async function bringRemade(run: RunState): Promise<void> {
  const { fixes = [], steps } = run.journal()
  const sentBack = fixes.at(-1)
  const hasBegun = sentBack
    ? !sentBack.byPerson || entryOf(run.journal(), sentBack.from) !== undefined
    : Object.keys(steps).length > 0
  const brought = hasBegun ? undefined : await run.options.remadeElsewhere?.(steps, run.signal)
  if (brought) await run.change(journal => ({ ...journal, steps: { ...journal.steps, ...brought } }))
}

/** The position of the first step to make; past the last one when all are done. */
export async function firstStepToMake(run: RunState): Promise<number> {
  const { steps, ids } = run
  // What the Checks looked at goes out as it stands, until a person starts the fix.
  if (run.journal().waitingFix) return firstUnfinished(run, afterLastCheck(run))
  const first = await firstUnfinished(run)
  // The last making may have been cut off between a Check and what follows from it.
  const { fixing, fixes = [] } = run.journal()
  const from = fixing ? ids.indexOf(fixes.at(-1)?.from ?? '') : 0
  for (const [position, { kind }] of steps.slice(0, first).entries()) {
    if (kind !== 'check' || position < from) continue
    const back = await afterChecks(run, position)
    if (back !== undefined) return back
    if (run.journal().waitingFix) break
  }
  return first
}

async function firstUnfinished({ steps, ids, folder, journal }: RunState, start = 0): Promise<number> {
  const isThere = await Promise.all(steps.map(({ writes }) => exists(inPostFolder(folder, writes))))
  const later = ids.slice(start)
  return start + firstUnfinishedStep(later, journal(), id => isThere[ids.indexOf(id)] === true)
}

function afterLastCheck({ steps }: RunState): number {
  return steps.findLastIndex(({ kind }) => kind === 'check') + 1
}

async function startPressedFix(run: RunState, id: string): Promise<RunResult | undefined> {
  const { carriedOn, waitingFix, startedFix } = run.journal()
  if (carriedOn && !waitingFix && startedFix !== id) await refindFix(run, id)
  // With no Check of it here, what is missing of the Post is made and judged again, and so fixed.
  if (startedFix === undefined && !run.journal().waitingFix && !isJudged(run)) {
    await keepWords(run)
    await run.change(journal => ({ ...journal, startedFix: id }))
    return undefined
  }
  const journal = run.journal()
  if (await isUnderWay(run, journal, id)) return undefined
  const started = startWaitingFix(journal, run.ids, id)
  if (!started.ok) {
    return runEnd(run, { notStarted: { refusal: started.rule, error: REFUSALS[started.rule] } })
  }
  if (started.value !== journal) {
    const fix = started.value.fixes?.at(-1)
    // A round that had begun goes on, and is no new fix.
    if (fix && fix !== journal.fixes?.at(-1)) await keepBefore(run, fix)
    await run.change(() => started.value)
  }
  return undefined
}

function isJudged({ steps, journal }: RunState): boolean {
  return steps.some(({ id, kind }) => kind === 'check' && entryOf(journal(), id)?.state === 'done')
}

/** The fix was started before, and its Post is not handed in yet, though the Checks may have kept another fix. */
async function isUnderWay(
  run: RunState,
  { startedFix, waitingFix }: StepJournal,
  id: string,
): Promise<boolean> {
  if (startedFix !== id || !waitingFix || waitingFix.id === id) return false
  return (await firstUnfinished(run, afterLastCheck(run))) < run.steps.length
}

async function startForPerson(run: RunState, redo: StartRedo): Promise<RunResult | undefined> {
  try {
    return await sendBackForPerson(run, redo)
  } catch (error) {
    if (!(error instanceof AiUsageWait)) throw error
    const { id, name } = REDO_ROUTE_STEP
    const pause = { step: id, resumesAt: error.resumesAt }
    await run.change(journal => keepAiUsagePause(journal, pause))
    return {
      ok: false,
      steps: [{ id, name, outcome: 'failed', error: error.message }],
      waitingForAiUsage: pause,
    }
  }
}
