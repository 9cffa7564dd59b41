import type { SignInFailure, SignInResult } from '@vellora/records/people/session-state.ts'
import { useState } from 'react'
import { failureAfterChange } from './sign-in-words.ts'

/** A form's call that signs in. Success needs nothing more: the session changes, and another screen comes. */
export function useSessionCall() {
  const [isBusy, setBusy] = useState(false)
  const [failure, setFailure] = useState<SignInFailure>()

  async function run(call: Promise<SignInResult>) {
    setBusy(true)
    setFailure(undefined)
    const result = await call.catch((): SignInResult => ({ ok: false, failure: { kind: 'unreachable' } }))
    if (!result.ok) setFailure(result.failure)
    setBusy(false)
  }

  return {
    run,
    isBusy,
    failure,
    forget: () => setFailure(undefined),
    /** What was said of a field was said of what stood in it. */
    changed: (field: string) => setFailure(last => failureAfterChange(last, field)),
  }
}
