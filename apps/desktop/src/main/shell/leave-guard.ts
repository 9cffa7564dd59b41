import type { UnsavedAnswer, UnsavedQuestion } from '../window-calls.ts'

/** Asks the window, before it goes, whether changes that are not saved may go with it. */
export type LeaveGuard = {
  /** Resolves to whether the window may close. Concurrent calls share one question. */
  ask: () => Promise<boolean>
  answer: (id: number, answer: UnsavedAnswer) => void
  /** The page has ended, so nobody can answer any more. */
  release: () => void
}

export type LeaveGuardDeps = {
  /** Says whether there was a window to send the question to. */
  readonly send: (question: UnsavedQuestion) => boolean
  /** Brings the window forward, so that its person sees what it asks them. */
  readonly showWindow: () => void
}

/** A window that has not acknowledged the question by then cannot block the quit. */
const HEAR_WITHIN_MS = 2_000

export function createLeaveGuard({ send, showWindow }: LeaveGuardDeps): LeaveGuard {
  let lastId = 0
  let open: (PromiseWithResolvers<boolean> & UnsavedQuestion) | undefined
  let ackTimer: NodeJS.Timeout | undefined

  function ask() {
    if (open) return open.promise
    const id = ++lastId
    if (!send({ id })) return Promise.resolve(true)
    open = { id, ...Promise.withResolvers<boolean>() }
    ackTimer = setTimeout(end, HEAR_WITHIN_MS, true)
    return open.promise
  }

  function end(leave: boolean) {
    clearTimeout(ackTimer)
    const ended = open
    open = undefined
    ended?.resolve(leave)
  }

  function answer(id: number, given: UnsavedAnswer) {
    if (id !== open?.id) return
    if (given !== 'asking') return end(given !== 'stay')
    clearTimeout(ackTimer)
    showWindow()
  }

  return { ask, answer, release: () => end(true) }
}
