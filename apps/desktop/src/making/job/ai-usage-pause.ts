import { englishText } from '@vellora/records/core/sentence.ts'
import { aiUsagePauseDue } from '@vellora/records/making/journal/journal-changes.ts'
import type { AiUsagePause } from '@vellora/records/making/journal/step-journal.ts'
import { readJournal } from '../../runner/journal-file.ts'
import { type MakingOutcome, notMade, STOPPED } from '../process/worker-protocol.ts'
import type { PostJob } from './making-dependencies.ts'
import { butNotTold, report } from './report.ts'

/** The longest pause after a report that did not reach the online service: the next job sends it again. */
const REPORT_AGAIN_MS = 5 * 60_000

/** The outcome that ends the job because of a pause for AI usage, or `undefined` when the Recipe may run. */
export async function beforeRunning(job: PostJob, folder: string): Promise<MakingOutcome | undefined> {
  const { post, deps } = job
  const pause = await journalPause(folder)
  if (pause && !aiUsagePauseDue(pause, deps.clock.now())) {
    const notReported = post.pausedForAiUsage
      ? undefined
      : await reportWaiting(job, pause, 'The Post waits for AI usage')
    return notReported ?? paused(pause.resumesAt)
  }
  return pause || post.pausedForAiUsage ? reportUsageIsBack(job) : undefined
}

/** The outcome of a run that stopped for AI usage. */
export async function afterWaiting(job: PostJob, pause: AiUsagePause): Promise<MakingOutcome> {
  const notReported = await reportWaiting(job, pause, "The Post's AI usage ran out")
  if (notReported) return notReported
  job.deps.log(
    `Post ${job.post.postId} is Waiting for AI usage: step ${pause.step} carries on from ${pause.resumesAt}.`,
  )
  return paused(pause.resumesAt)
}

/** Returns `undefined` when the online service has the report. */
async function reportWaiting(
  job: PostJob,
  { resumesAt }: AiUsagePause,
  lead: string,
): Promise<MakingOutcome | undefined> {
  const { post, deps, signal } = job
  const failure = await report(() => deps.reports.aiUsageWaits(post), job)
  if (signal.aborted) return STOPPED
  if (!failure) return undefined
  if (!failure.retryable) return notMade(butNotTold(lead, failure.why))
  deps.log(
    `Post ${post.postId}: the online service could not be told that it is Waiting for AI usage: ${englishText(failure.why)} Vellora tells it again in 5 minutes.`,
  )
  const again = reportAgainAt(job)
  return paused(Date.parse(resumesAt) < Date.parse(again) ? resumesAt : again)
}

async function reportUsageIsBack(job: PostJob): Promise<MakingOutcome | undefined> {
  const { post, deps, signal } = job
  const failure = await report(() => deps.reports.aiUsageOver(post), job)
  if (signal.aborted) return STOPPED
  if (!failure) return undefined
  if (!failure.retryable) return notMade(butNotTold("The Post's AI usage is back", failure.why))
  deps.log(
    `Post ${post.postId}: the online service could not be told that its AI usage is back: ${englishText(failure.why)} Vellora tells it again in 5 minutes.`,
  )
  return paused(reportAgainAt(job))
}

/** An unreadable journal counts as no pause here; the runner then fails on it. */
async function journalPause(folder: string): Promise<AiUsagePause | undefined> {
  const journal = await readJournal(folder).catch(() => undefined)
  return journal?.aiUsagePause
}

function reportAgainAt({ deps }: PostJob): string {
  return new Date(deps.clock.now() + REPORT_AGAIN_MS).toISOString()
}

function paused(resumesAt: string): MakingOutcome {
  return { kind: 'paused', resumesAt }
}
