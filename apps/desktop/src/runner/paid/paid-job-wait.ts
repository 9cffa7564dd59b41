import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { asSentence, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import { judgeOrdering } from '@vellora/records/making/paid/paid-order-check.ts'
import { systemClock } from '../../base/clock.ts'
import { WordedError } from '../../base/worded-error.ts'
import type { McpConnection } from '../../tool-accounts/mcp-client.ts'
import { isRetryable } from '../../tool-accounts/mcp-errors.ts'

/** The least time between two polls, and the wait after a first poll that failed. */
export const DEFAULT_MIN_POLL_MS = 1000
/** How long to wait when the tool does not say. */
export const DEFAULT_POLL_MS = 3000
export const MAX_POLL_MS = 30_000

/** What the Maker reads of every job that failed. */
export const ORDERED_AGAIN = asSentence('Retry step orders it again, and pays for it then.')

/** What the Maker reads of a job that failed and whose credits came back. */
export const GIVEN_BACK = sentences(asSentence('It cost nothing.'), ORDERED_AGAIN)

/** What a tool says of a job. */
export type JobProgress =
  | { readonly state: 'waiting'; readonly afterMs?: number | undefined }
  | { readonly state: 'done'; readonly url: string }
  /** `why` is a whole sentence. What a job cost that failed after its work was done (`charged`) never comes back. */
  | { readonly state: 'failed'; readonly why: Wording; readonly charged?: true }

type Poll<Progress> = (connection: McpConnection, ids: PaidJob['ids']) => Promise<ReadResult<Progress>>

/** Whether an account shows that what it paid for a failed job came back: it stands as before the order. */
export function hasComeBack(before: number | null | undefined, now: number | null | undefined): boolean {
  return judgeOrdering(before ?? undefined, now ?? null).kind === 'nothing_charged'
}

/** Asks about a job until it has ended. Only the stop ends the wait for a tool that cannot be reached. */
export async function waitForJob<Progress extends JobProgress>(
  { poll }: { readonly poll: Poll<Progress> },
  connection: McpConnection,
  ids: PaidJob['ids'],
  { stop, minPollMs }: { readonly stop: AbortSignal; readonly minPollMs: number },
): Promise<Exclude<Progress, { readonly state: 'waiting' }>> {
  for (let failures = 0; ; ) {
    const progress = await askOnce(poll, connection, ids, stop)
    if (progress && hasEnded(progress)) return progress
    failures = progress ? 0 : failures + 1
    const toolMs = progress?.state === 'waiting' ? progress.afterMs : undefined
    const waitMs = progress ? Math.max(minPollMs, toolMs ?? DEFAULT_POLL_MS) : minPollMs * 2 ** (failures - 1)
    await systemClock.wait(Math.min(waitMs, MAX_POLL_MS), stop)
    stop.throwIfAborted()
  }
}

/** The note under a step whose tool said how long it takes. */
export function toolEstimateNote(toolName: string, ms: number): string {
  const seconds = Math.max(1, Math.round(ms / 1000))
  const value = seconds < 90 ? `${seconds} s` : `${Math.ceil(seconds / 60)} min`
  return t('{toolName} said about {duration}', { toolName, duration: value })
}

/** Returns `undefined` when the tool could not be asked just now. */
async function askOnce<Progress>(
  poll: Poll<Progress>,
  connection: McpConnection,
  ids: PaidJob['ids'],
  stop: AbortSignal,
): Promise<Progress | undefined> {
  try {
    const read = await poll(connection, ids)
    if (read.ok) return read.value
    throw new WordedError(sentences(...read.problems))
  } catch (error) {
    if (stop.aborted || !isRetryable(error)) throw error
    return undefined
  }
}

function hasEnded<Progress extends JobProgress>(
  progress: Progress,
): progress is Exclude<Progress, { readonly state: 'waiting' }> {
  return progress.state !== 'waiting'
}
