import { t } from '@vellora/records/core/words.ts'
import { type ReactNode, useCallback, useRef, useState } from 'react'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'

type Shown = {
  readonly text: string
  readonly undo?: (() => void) | undefined
  /** An error stays until it is dismissed. */
  readonly isError?: boolean
  /** Called once the sentence has gone, and its Undo with it. */
  readonly onGone?: () => void
}
export type ShowToast = (text: string, undo?: () => void, more?: Pick<Shown, 'isError' | 'onGone'>) => void

/** One sentence at a time, for the list and the builder alike; a new one replaces the last. */
export function useTextToast(): { readonly toast: ReactNode; readonly showToast: ShowToast } {
  const [shown, setShown] = useState<Shown>()
  const latest = useRef(shown)
  const show = useCallback((next: Shown | undefined) => {
    const last = latest.current
    latest.current = next
    setShown(next)
    last?.onGone?.()
  }, [])
  const dismiss = () => show(undefined)
  const timer = useDismissTimer(!shown?.isError && shown, dismiss)
  const undo = () => {
    dismiss()
    shown?.undo?.()
  }
  return {
    showToast: useCallback((text, undo, more) => show({ ...more, text, undo }), [show]),
    toast: (
      <MainToast>
        {shown && (
          <Toast
            {...(!shown.isError && timer)}
            tone={shown.isError ? 'error' : 'info'}
            title={shown.text}
            action={shown.undo && { label: t('Undo'), onPress: undo }}
            onDismiss={dismiss}
          />
        )}
      </MainToast>
    ),
  }
}
