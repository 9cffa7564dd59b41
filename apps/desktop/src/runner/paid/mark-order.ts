import type { OrderMark } from '@vellora/records/making/journal/journal-entry.ts'
import { failureText } from '../../tool-accounts/sign-in-errors.ts'
import type { StepContext } from '../run-types.ts'

type JournalMarks = Pick<StepContext, 'recordOrdering' | 'clearOrdering'>

/** Notes in the journal that an order goes out. Throws, and nothing may be ordered, when that fails or was stopped. */
export async function markOrder(
  context: JournalMarks,
  mark: Omit<OrderMark, 'at'>,
  /** What then did not happen: "it did not order the voice: nothing was paid for". */
  consequence: string,
  stop: AbortSignal,
): Promise<void> {
  try {
    await context.recordOrdering({ ...mark, at: new Date().toISOString() })
  } catch (cause) {
    await forgetOrder(context)
    throw new Error(
      `Vellora could not write to the Post's journal (${failureText(cause)}), so ${consequence}.`,
      { cause },
    )
  }
  if (!stop.aborted) return
  await forgetOrder(context)
  stop.throwIfAborted()
}

/** A mark that could not be removed is settled by the next attempt. */
export async function forgetOrder(context: JournalMarks): Promise<void> {
  await context.clearOrdering().catch(() => {})
}
