import type { WindowCallAnswer } from '@vellora/records/core/window-call.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'

/**
 * Runs a request's work and answers its value or its failure in words; it never fails.
 * `what` is the action as in "Vellora could not {what}": "read the Add-ons".
 */
export async function reading<Value>(
  what: string,
  work: () => Value | Promise<Value>,
): Promise<WindowCallAnswer<Value>> {
  try {
    return { ok: true, value: await work() }
  } catch (error) {
    if (error instanceof LibraryCacheError) {
      return { ok: false, message: error.message, retryable: error.tryAgainHelps }
    }
    return { ok: false, message: `Vellora could not ${what}: ${describeFailure(error)}`, retryable: true }
  }
}

/** The refusal of everything that needs the online service, in a build without its address. */
export function notSetUp(what: string): LibraryCacheError {
  return new LibraryCacheError(
    `This build of Vellora has no address for the online service, so it cannot ${what}.`,
    false,
  )
}
