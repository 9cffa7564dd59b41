import type { WindowCallFailure } from '@vellora/records/window/window-call.ts'
import { useRef, useState } from 'react'
import { answered } from '../kit/state/reader.ts'

type Answered = { readonly ok: true } | { readonly ok: false; readonly message: string }

export type Call = {
  /** Resolves to the answer when it is ok, else to `undefined`: refused, thrown, or pressed while one runs. */
  readonly run: <Answer extends Answered>(
    call: () => Promise<Answer>,
  ) => Promise<(Answer & { readonly ok: true }) | undefined>
  readonly isBusy: boolean
  /** The last refusal's sentence, until the next run or `clear`. */
  readonly problem: string | undefined
  readonly clear: () => void
}

/** A form's bridge call, one at a time. `threw` words a call that throws instead of answering. */
export function useCall(threw?: (value: string) => string): Call {
  const [isBusy, setBusy] = useState(false)
  const [problem, setProblem] = useState<string>()
  const isRunning = useRef(false)

  return {
    async run(call) {
      if (isRunning.current) return undefined
      isRunning.current = true
      setBusy(true)
      setProblem(undefined)
      const answer = await answered(call, threw)
      isRunning.current = false
      setBusy(false)
      if (!answer.ok) setProblem(answer.message)
      return isOk(answer) ? answer : undefined
    },
    isBusy,
    problem,
    clear: () => setProblem(undefined),
  }
}

function isOk<Answer extends Answered>(
  answer: Answer | WindowCallFailure,
): answer is Answer & { readonly ok: true } {
  return answer.ok
}
