import { t } from '@vellora/records/core/words.ts'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'
import type { CalendarMoving } from './calendar-moving.ts'

export function MoveToast({ moving: { toast, dismiss } }: { readonly moving: CalendarMoving }) {
  const timer = useDismissTimer(toast, dismiss)
  return (
    <MainToast>
      {toast && (
        <Toast
          {...timer}
          tone={toast.tone === 'problem' ? 'error' : 'info'}
          title={toast.text}
          action={toast.undo && { label: t('Undo'), onPress: toast.undo }}
          onDismiss={dismiss}
        />
      )}
    </MainToast>
  )
}
