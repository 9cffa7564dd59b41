import { asSentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import type { OrderMark } from '@vellora/records/making/journal/journal-entry.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { WordedError } from '../../base/worded-error.ts'
import { failureText } from '../../tool-accounts/sign-in-errors.ts'
import type { StepContext } from '../run-types.ts'
import { OrderHeldBack } from '../step-failures.ts'

type JournalMarks = Pick<StepContext, 'recordOrdering' | 'clearOrdering'>

/** How long the online service's word that a Post is still made here is good. A lid may close in the middle of it. */
const WORD_HOLDS_MS = 15_000

/**
 * Notes online and in the journal that an order goes out, and returns the time of its mark. Throws, and nothing may be
 * ordered, when that fails or was stopped.
 */
export async function markOrder(
  context: JournalMarks,
  mark: Omit<OrderMark, 'at'>,
  /** What then did not happen: "it did not order the voice: nothing was paid for". */
  consequence: Wording,
  stop: AbortSignal,
  now: () => number = Date.now,
): Promise<string> {
  for (;;) {
    const began = now()
    const at = new Date(began).toISOString()
    try {
      await context.recordOrdering({ ...mark, at })
    } catch (cause) {
      await forgetOrder(context)
      stop.throwIfAborted()
      if (cause instanceof OrderHeldBack || cause instanceof PermanentStepFailure) throw cause
      throw new WordedError(
        sentence("Vellora could not write to the Post's journal ({problem}), so {consequence}.", {
          problem: failureText(cause),
          consequence: asSentence(consequence),
        }),
        { cause },
      )
    }
    if (stop.aborted) {
      await forgetOrder(context)
      stop.throwIfAborted()
    }
    if (now() - began < WORD_HOLDS_MS) return at
  }
}

/** A mark that could not be removed is settled by the next attempt. */
export async function forgetOrder(context: JournalMarks): Promise<void> {
  await context.clearOrdering().catch(() => {})
}
