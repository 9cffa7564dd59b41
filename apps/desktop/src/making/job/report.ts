import { describeFailure } from '../../session/describe-failure.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import type { PostJob } from './making-dependencies.ts'

/** The waits between the tries of one report. */
const REPORT_MS = [5000, 30_000]

/** Why a report did not arrive, and whether a later job may succeed. */
export type ReportFailure = { readonly why: string; readonly retryable: boolean }

/** Sends a report, up to three times. Returns `undefined` once the online service has it. */
export async function report(
  send: () => Promise<void>,
  { deps: { clock }, signal }: Pick<PostJob, 'deps' | 'signal'>,
): Promise<ReportFailure | undefined> {
  for (let tries = 0; ; tries++) {
    try {
      await send()
      return undefined
    } catch (error) {
      const retryable = !(error instanceof LibraryCacheError) || error.retryable
      const waitMs = retryable && !signal.aborted ? REPORT_MS[tries] : undefined
      if (waitMs !== undefined) await clock.wait(waitMs, signal)
      if (waitMs === undefined || signal.aborted) return { why: describeFailure(error), retryable }
    }
  }
}
