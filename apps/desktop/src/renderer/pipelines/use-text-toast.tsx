import { t } from '@vellora/records/core/words.ts'
import { type ReactNode, useCallback, useState } from 'react'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'

export type ShowToast = (text: string, undo?: () => void) => void

/** One sentence at a time, for the list and the builder alike; a new one replaces the last. */
export function useTextToast(): { readonly toast: ReactNode; readonly showToast: ShowToast } {
  const [shown, setShown] = useState<{ readonly text: string; readonly undo?: () => void }>()
  const dismiss = () => setShown(undefined)
  const timer = useDismissTimer(shown, dismiss)
  const undo = () => {
    dismiss()
    shown?.undo?.()
  }
  return {
    showToast: useCallback((text, undo) => setShown({ text, undo }), []),
    toast: (
      <MainToast>
        {shown && (
          <Toast
            {...timer}
            title={shown.text}
            action={shown.undo && { label: t('Undo'), onPress: undo }}
            onDismiss={dismiss}
          />
        )}
      </MainToast>
    ),
  }
}
