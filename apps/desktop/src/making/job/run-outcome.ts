/** How a run ends: the online service gets its report, and the job its outcome. */

import { handsPostIn } from '@vellora/records/builds/fresh-tail.ts'
import { asSentence, saidInBoth, sentence, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import { type MakingFailure, makingFailureOf } from '@vellora/records/making/making-failure.ts'
import type { CostNeed } from '@vellora/records/making/paid/cost-need.ts'
import { costWaitOf } from '@vellora/records/making/paid/cost-wait.ts'
import { reportedStep, type ToolPause } from '@vellora/records/making/paid/tool-pause.ts'
import { spentByTool } from '@vellora/records/making/repair-rounds.ts'
import { makingStoppedWording, NO_WHY } from '@vellora/records/making/stop-reason.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { readJournal } from '../../runner/journal-file.ts'
import type { RunResult } from '../../runner/run-types.ts'
import { RECIPE_STEP } from '../gave-up.ts'
import { type MakingOutcome, notMade, STOPPED } from '../process/worker-protocol.ts'
import { afterWaiting } from './ai-usage-pause.ts'
import { madeFilesOf } from './made-files.ts'
import type { PostJob } from './making-dependencies.ts'
import { butNotTold, report } from './report.ts'

/**
 * The outcome of a job that has put a question to the Maker: an extra cost, a Redo's OK, or a
 * Recipe change that a Redo's note calls for.
 */
const ASKED: MakingOutcome = { kind: 'asked' }
const HANDED_IN: MakingOutcome = { kind: 'handed_in' }

/**
 * The first field of the result that applies decides the outcome, so the order of the checks is
 * itself a rule. A Redo's question, for example, is put before a tool pause or a failure in the
 * same result is looked at. Moving a check changes which report the online service gets.
 */
export async function outcomeOfRun(
  job: PostJob,
  recipe: Recipe,
  folder: string,
  result: RunResult,
): Promise<MakingOutcome> {
  if (result.waitingForAiUsage) return afterWaiting(job, result.waitingForAiUsage)
  if (result.waitingCostApproval) return waitsForCostOk(job, result.waitingCostApproval)
  const redoOutcome = await outcomeOfRedo(job, result)
  if (redoOutcome) return redoOutcome
  if (result.paused) return pausedForTool(job, result.paused)
  // The request for the plates has paused the Post online already.
  if (result.waitingForGrok) return { kind: 'grok_waiting', request: result.waitingForGrok.request }
  if (result.failed) return reportFailed(job, result.failed)
  if (result.needs) return refuse(job, result.needs)
  if (result.notStarted) return notMade(result.notStarted.error)
  // Steps that hand the Post in leave nothing to report from here. Any other Recipe still has to
  // send its list of files, and counts as handed in only if that gets through.
  if (result.ok) return handsPostIn(recipe.steps) ? HANDED_IN : trialMade(job, recipe, folder)
  // The abort is looked at only once nothing above applied, so a result that says ok or failed is
  // still handled as such after a cancel.
  return job.signal.aborted ? STOPPED : notMade(whyUnfinished(result))
}

/** Fails the Post for a reason that lies in its Recipe or this Computer, at a step or before all of them. */
export function refuse(job: PostJob, reason: Wording, step = RECIPE_STEP): Promise<MakingOutcome> {
  const failure = makingFailureOf({ kind: 'step_failed', step, why: asSentence(reason) })
  // If this report fails, the job ends as not made for the original reason, and the report's own
  // error is left out.
  return endWithReport(
    job,
    () => job.deps.reports.fail(job.post, failure),
    { kind: 'failed', failure },
    () => reason,
  )
}

export function pausedForTool(job: PostJob, given: ToolPause): Promise<MakingOutcome> {
  // The step is converted once, so that the report, the outcome and the wording below all name the
  // same one.
  const pause = { ...given, step: reportedStep(given.step) }
  return endWithReport(
    job,
    () => job.deps.reports.pause(job.post, pause),
    { kind: 'tool_paused', pause },
    butNotReported(
      sentence('Making paused at {step} for a Tool Account', {
        step: asSentence(saidInBoth(() => stepName(pause.step.name))),
      }),
    ),
  )
}

async function waitsForCostOk(job: PostJob, need: CostNeed): Promise<MakingOutcome> {
  const { reports, readBalance } = job.deps
  // Without `readBalance`, or when it gives nothing, the wait is worked out with a null balance,
  // and the Maker is still asked.
  const wait = costWaitOf(need, (await readBalance?.(need.tool)) ?? null)
  const notReported = butNotReported("The Post waits for the Maker's OK to an extra cost")
  return endWithReport(job, () => reports.costWait(job.post, wait), ASKED, notReported)
}

/**
 * Gives undefined for a Post that is no Redo and for a Redo that asks nothing, which lets
 * `outcomeOfRun` go on to its later checks. If a result has both, the wait for an OK comes before
 * the Recipe change.
 */
async function outcomeOfRedo(job: PostJob, result: RunResult): Promise<MakingOutcome | undefined> {
  const { post, deps } = job
  if (post.work.kind !== 'redo') return undefined
  const redo = { ...post, redoId: post.work.redoId }
  const { waitingRedo, changeRecipe } = result
  if (waitingRedo) {
    const notReported = butNotReported("The Redo waits for the Maker's OK")
    return endWithReport(job, () => deps.reports.redoWaits(redo, waitingRedo.waits), ASKED, notReported)
  }
  if (!changeRecipe) return undefined
  const notReported = butNotReported("The Redo's note needs a Recipe change")
  return endWithReport(job, () => deps.reports.redoRecipe(redo, changeRecipe.why), ASKED, notReported)
}

/**
 * Takes a failure that is already built, where `refuse` builds one from a reason. If the online
 * service cannot be told, the outcome no longer carries the failure, so the wording joins why
 * making stopped with why the report failed.
 */
export function reportFailed(job: PostJob, failure: MakingFailure): Promise<MakingOutcome> {
  return endWithReport(
    job,
    () => job.deps.reports.fail(job.post, failure),
    { kind: 'failed', failure },
    why =>
      sentences(
        makingStoppedWording(failure),
        sentence('The online service could not be told: {why}', { why: asSentence(why) }),
      ),
  )
}

/** A test Post whose Recipe uploads nothing hands in the list of what its steps made. */
async function trialMade(job: PostJob, { steps }: Recipe, folder: string): Promise<MakingOutcome> {
  const { post, deps } = job
  const files = await madeFilesOf(folder, steps)
  // A journal that cannot be read gives an empty record of spending, so the made files are still
  // reported.
  const spent = await readJournal(folder).then(spentByTool, () => ({}))
  const notReported = butNotReported('The test Post was made')
  return endWithReport(
    job,
    () => deps.reports.trialMade(post, post.version, files, spent),
    HANDED_IN,
    notReported,
  )
}

async function endWithReport(
  job: PostJob,
  send: () => Promise<void>,
  reported: MakingOutcome,
  notReported: (why: Wording) => Wording,
): Promise<MakingOutcome> {
  const failure = await report(send, job)
  if (!failure) return reported
  // Not made is the outcome that the job queue tries again, after 2 minutes and then after 10,
  // before it gives the job up. An aborted job ends as stopped instead, which the queue neither
  // warns about nor defers.
  return job.signal.aborted ? STOPPED : notMade(notReported(failure.why))
}

function butNotReported(news: Wording): (why: Wording) => Wording {
  return why => butNotTold(news, why)
}

/**
 * Names the first failed step in the order of `steps`, with `NO_WHY` for one that left no error.
 * Without a failed step, only the general sentence is left.
 */
function whyUnfinished({ steps }: RunResult): Wording {
  const step = steps.find(({ outcome }) => outcome === 'failed')
  return step
    ? makingStoppedWording({ step, why: step.error ?? NO_WHY, whyHe: step.errorHe })
    : 'Making ended before the Post was handed in.'
}
