import { sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { messageOf } from '../../../base/error-message.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { WordedError } from '../../../base/worded-error.ts'

/** A capture that failed this time, and may work on the next try. */
export class CaptureProblem extends WordedError {}

/** The product's site does not give its page now. */
export class SiteAway extends CaptureProblem {}

/** Carries what the calling step threw through the capture unchanged, as its `cause`. */
export class FromTheStep extends Error {}

/** Takes the demo sign-in out of a text. */
export type Clean = (text: string) => string

/** What a capture that ended with `error` throws. Without `clean`, none of the browser's words are in it. */
export function captureFailure(error: unknown, signal: AbortSignal, clean?: Clean): unknown {
  if (error instanceof FromTheStep) return error.cause
  if (signal.aborted)
    return signal.reason instanceof Error ? signal.reason : new Error('The capture was stopped.')
  if (error instanceof PermanentStepFailure || error instanceof CaptureProblem) return error
  const reason = clean && browserReason(error, clean)
  return new CaptureProblem(
    reason
      ? sentence("Vellora's browser stopped while going through the product ({said}).", { said: reason })
      : "Vellora's browser stopped while going through the product.",
  )
}

/** The first line of the browser client's failure, without the name of the call. */
export function browserReason(error: unknown, clean: Clean): string {
  const [line = ''] = messageOf(error).split('\n')
  return clean(line.replace(/^\w+\.\w+: /, '')).trim()
}

/** Runs browser work, and words the browser's failures anew: its own words may contain what was typed. */
export async function orProblem(wording: Wording, work: () => Promise<unknown>): Promise<void> {
  try {
    await work()
  } catch (error) {
    throw error instanceof PermanentStepFailure ? error : new CaptureProblem(wording)
  }
}
