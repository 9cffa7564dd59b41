import { type Phone, type PhoneCode, phoneCodeMinutes } from '@vellora/records/people/phone.ts'
import type { WindowCallAnswer, WindowCallFailure } from '@vellora/records/window/window-call.ts'
import { answered } from '../kit/state/reader.ts'

/** A little before the shown code ends, so that a camera never reads a dead one. */
export const CODE_PERIOD_MS = phoneCodeMinutes * 60_000 - 10_000
export const PHONES_POLL_MS = 3000

type PhonesProblem = {
  readonly about: 'code' | 'phones' | 'remove'
  readonly message: string
  readonly retryable: boolean
}

export type PhonesState = {
  readonly code?: PhoneCode
  readonly phones?: readonly Phone[]
  readonly removing: readonly string[]
  readonly problem?: PhonesProblem
}

type PhonesDeps = {
  readonly phoneCode: () => Promise<WindowCallAnswer<PhoneCode>>
  readonly phones: () => Promise<WindowCallAnswer<readonly Phone[]>>
  readonly removePhone: (id: string) => Promise<WindowCallAnswer<unknown>>
}

/** Keeps a fresh sign-in code and the list of phones while it runs. Answers to an earlier start are dropped. */
export function createPhonesKeeper(deps: PhonesDeps) {
  const listeners = new Set<() => void>()
  let state: PhonesState = { removing: [] }
  let starts = 0
  let codeRequests = 0
  let codeTimer: ReturnType<typeof setTimeout> | undefined
  let poll: ReturnType<typeof setInterval> | undefined

  function show(change: Partial<PhonesState>) {
    state = { ...state, ...change }
    for (const listener of listeners) listener()
  }
  const problemUnless = (about: PhonesProblem['about']) =>
    state.problem?.about === about ? undefined : state.problem

  async function askForCode() {
    clearTimeout(codeTimer)
    const [start, request] = [starts, ++codeRequests]
    const answer = await answered(deps.phoneCode)
    if (start !== starts || request !== codeRequests) return
    if (!answer.ok) return show({ code: undefined, problem: problemOf('code', answer) })
    codeTimer = setTimeout(() => void askForCode(), CODE_PERIOD_MS)
    show({ code: answer.value, problem: problemUnless('code') })
  }

  async function readPhones() {
    const start = starts
    const answer = await answered(deps.phones)
    if (start !== starts) return
    const { phones: before, problem } = state
    if (!answer.ok) {
      if (!before && !problem) show({ problem: problemOf('phones', answer) })
      return
    }
    if (JSON.stringify(before) === JSON.stringify(answer.value)) return
    show({ phones: answer.value, problem: problemUnless('phones') })
    // A new phone has used the code up.
    if (before && answer.value.some(({ id }) => !before.some(known => known.id === id))) await askForCode()
  }

  return {
    state: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    start() {
      if (poll !== undefined) return
      starts += 1
      poll = setInterval(() => void readPhones(), PHONES_POLL_MS)
      void askForCode()
      void readPhones()
    },
    stop() {
      starts += 1
      clearTimeout(codeTimer)
      clearInterval(poll)
      poll = undefined
    },
    async remove(id: string) {
      if (state.removing.includes(id)) return
      const start = starts
      show({ removing: [...state.removing, id], problem: problemUnless('remove') })
      const answer = await answered(() => deps.removePhone(id))
      if (start !== starts) return
      const removing = state.removing.filter(other => other !== id)
      if (answer.ok) show({ removing, phones: state.phones?.filter(phone => phone.id !== id) })
      else show({ removing, problem: problemOf('remove', answer) })
    },
    retry() {
      if (poll === undefined) return
      show({ problem: undefined })
      if (!state.code) void askForCode()
      void readPhones()
    },
  }
}

function problemOf(about: PhonesProblem['about'], { message, retryable }: WindowCallFailure): PhonesProblem {
  return { about, message, retryable }
}
