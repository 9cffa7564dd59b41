import type { AppWindow, DesktopRuntime } from '../../runtime/runtime.ts'
import { inWindowsWords } from '../window-calls/window-words.ts'
import type { LeaveGuard } from './leave-guard.ts'
import { longWorkKinds } from './long-work.ts'
import { stillWorkingQuestion, type WayToLeave } from './still-working.ts'

export type QuitRules = {
  /** Whether everybody has agreed to a quit: windows then close without a question. */
  isQuitting: () => boolean
  /** Asks whether long work may be stopped, when there is any. */
  mayEndWork: (way: WayToLeave) => Promise<boolean>
  /** Asks about unsaved changes, then about long work. */
  mayLeave: (way: WayToLeave) => Promise<boolean>
  /** Quits for a person who has answered already. */
  quitNow: () => void
  /** Asks first; the work is done only when the application then quits. */
  askAndQuit: (lastWork?: () => void) => Promise<void>
}

export type QuitRulesDeps = Pick<DesktopRuntime, 'application' | 'dialogs'> & {
  readonly guard: LeaveGuard
  /** The window that a box belongs to, when it is open. */
  readonly openWindow: () => AppWindow | undefined
  readonly unseen: boolean
}

/** Cancels every quit until the window and its person have agreed. */
export function quitRules({ application, dialogs, guard, openWindow, unseen }: QuitRulesDeps): QuitRules {
  let isQuitting = false
  let isConfirmed = false
  let openBox: Promise<boolean> | undefined

  function mayEndWork(way: WayToLeave) {
    if (openBox) return openBox
    const question = inWindowsWords(() => stillWorkingQuestion(way, longWorkKinds()))
    if (unseen || !question) return Promise.resolve(true)
    openBox = dialogs
      .ask({
        parent: openWindow(),
        kind: 'question',
        message: question.message,
        detail: question.detail,
        buttons: [question.go, question.stay],
        usual: 1,
        closed: 1,
      })
      .then(
        button => button === 0,
        () => true,
      )
      .finally(() => {
        openBox = undefined
      })
    return openBox
  }

  async function mayLeave(way: WayToLeave) {
    return (await guard.ask()) && mayEndWork(way)
  }

  function quitNow() {
    isConfirmed = true
    application.quit()
  }

  async function askAndQuit(lastWork?: () => void) {
    if (!(await mayLeave('quit'))) return
    lastWork?.()
    quitNow()
  }

  application.onBeforeQuit(quit => {
    if (isConfirmed) {
      isQuitting = true
    } else {
      quit.cancel()
      void askAndQuit()
    }
  })
  application.onQuitForUpdate(() => {
    isConfirmed = true
    isQuitting = true
  })

  return { isQuitting: () => isQuitting, mayEndWork, mayLeave, quitNow, askAndQuit }
}

/** Ends the open question once the page can no longer answer it. */
export function releaseWhenThePageEnds(window: AppWindow, guard: Pick<LeaveGuard, 'release'>): void {
  window.onClosed(guard.release)
  window.onPageGone(guard.release)
  window.onPageLoading(guard.release)
}
