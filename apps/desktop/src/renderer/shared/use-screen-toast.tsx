import { type ReactNode, useState } from 'react'
import { Toast, type ToastAction } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from './frame/MainToast.tsx'

export type ScreenToast = {
  readonly tone: 'success' | 'error'
  readonly title: string
  readonly text: string
  readonly action?: ToastAction
}

/** A screen's one toast; draw `toast` anywhere in the screen. A success goes by itself, an error stays. */
export function useScreenToast(): {
  readonly toast: ReactNode
  readonly showToast: (toast: ScreenToast | undefined) => void
} {
  const [shown, showToast] = useState<ScreenToast>()
  const dismiss = () => showToast(undefined)
  const timer = useDismissTimer(shown?.tone === 'success' && shown, dismiss)
  // An error has no timer. A pause begun on it would never end, and would keep the next success for ever.
  const dismissHandlers = shown?.tone === 'success' ? timer : undefined
  const toast = (
    <MainToast>{shown && <Toast {...dismissHandlers} {...shown} onDismiss={dismiss} />}</MainToast>
  )
  return { toast, showToast }
}
