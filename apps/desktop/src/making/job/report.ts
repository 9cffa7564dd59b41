import { asSentence, type Sentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { wordingOf } from '../../base/worded-error.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import type { PostJob } from './making-dependencies.ts'

/** The waits between the tries of one report. */
const REPORT_MS = [5000, 30_000]

/** Why a report did not arrive, and whether a later job may succeed. */
export type ReportFailure = { readonly why: Wording; readonly retryable: boolean }

/** Sends a report, up to three times. Returns `undefined` once the online service has it. */
export async function report(
  send: () => Promise<void>,
  { post, deps: { clock, log }, signal }: PostJob,
): Promise<ReportFailure | undefined> {
  for (let tries = 0; ; tries++) {
    try {
      await send()
      return undefined
    } catch (error) {
      const retryable = !(error instanceof LibraryCacheError) || error.retryable
      const waitMs = retryable && !signal.aborted ? REPORT_MS[tries] : undefined
      if (waitMs !== undefined) await clock.wait(waitMs, signal)
      if (waitMs !== undefined && !signal.aborted) continue
      log(`Post ${post.postId}: a report did not reach the online service: ${describeFailure(error)}`)
      return { why: wordingOf(error), retryable }
    }
  }
}

export function butNotTold(news: Wording, why: Wording): Sentence {
  return sentence('{news}, but the online service could not be told: {why}', {
    news: asSentence(news),
    why: asSentence(why),
  })
}
