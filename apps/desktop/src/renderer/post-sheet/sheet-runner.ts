import type { WindowCallAnswer } from '@vellora/records/core/window-call.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import { useRef, useState } from 'react'
import type { OutcomeWords } from '../logic/posts/post-retries.ts'
import { runListedAction } from '../shared/listed-action.ts'
import type { ScreenToast } from '../shared/use-screen-toast.tsx'
import { askService } from './ask-service.ts'

type SheetCall<Value> = {
  /** Its entry in the Action list, which checks the person's access. */
  readonly listed?: string
  readonly call: () => Promise<WindowCallAnswer<Value>>
  /** The title of the toast when it fails. */
  readonly failure: string
  readonly words?: (value: Value) => OutcomeWords | undefined
  readonly overlay?: (value: Value) => PostSheet
}

export type SheetRunner = {
  readonly busy: boolean
  /** Gives undefined for a press made while another is under way. */
  readonly run: <Value>(call: SheetCall<Value>) => Promise<WindowCallAnswer<Value> | undefined>
}

export type RunnerDeps = {
  readonly post: PostSheet
  readonly reload: () => void
  readonly lay: (post: PostSheet) => void
  readonly tell: (toast: ScreenToast | undefined) => void
}

/** Runs the sheet's calls one at a time, tells each outcome and reads the Post again. */
export function useSheetRunner({ post, reload, lay, tell }: RunnerDeps): SheetRunner {
  const [busy, setBusy] = useState(false)
  const inFlight = useRef(false)

  async function run<Value>({ listed, call, failure, words, overlay }: SheetCall<Value>) {
    if (inFlight.current) return undefined
    inFlight.current = true
    setBusy(true)
    tell(undefined)
    const asker = { access: post.access, name: post.pageName }
    const answer = await askService(listed ? () => runListedAction(listed, asker, call) : call)
    inFlight.current = false
    setBusy(false)
    if (answer.ok) {
      if (overlay) lay(overlay(answer.value))
      const said = words?.(answer.value)
      tell(said && { tone: 'success', ...said })
    } else {
      tell({ tone: 'error', title: failure, text: answer.message })
    }
    reload()
    requestAnimationFrame(focusSheetIfLost)
    return answer
  }

  return { busy, run }
}

/** The pressed button is often gone or disabled by the time its answer is drawn. */
function focusSheetIfLost(): void {
  if (document.activeElement === document.body) document.querySelector<HTMLElement>('.ps-sheet')?.focus()
}
