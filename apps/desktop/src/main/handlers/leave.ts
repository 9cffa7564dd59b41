import type { LeaveGuard } from '../shell/leave-guard.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import { UNSAVED_ANSWERS, UNSAVED_CHANNELS } from '../window-calls.ts'

/** Takes the window's answers about unsaved changes. */
export function serveLeave(link: WindowLink, guard: LeaveGuard): void {
  link.handleWindowCalls(leaveHandlers(guard))
}

export function leaveHandlers(guard: Pick<LeaveGuard, 'answer'>): WindowHandlers {
  return handlersOf(UNSAVED_CHANNELS, {
    answer: (id, given) => {
      const answer = UNSAVED_ANSWERS.find(known => known === given)
      if (typeof id === 'number' && answer) guard.answer(id, answer)
    },
  })
}
