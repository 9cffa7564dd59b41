/*
 * Confirms that somebody has left a Page. While `left` is `undefined` the `MainToast` frame stays
 * mounted and empty. The timer and the toast both report to `onDismiss`, and the toast stays until
 * the owner clears `left`.
 */
import { t } from '@vellora/records/core/words.ts'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'

type LeftPageToastProps = {
  readonly left: { readonly name: string } | undefined
  readonly onDismiss: () => void
}

export function LeftPageToast({ left, onDismiss }: LeftPageToastProps) {
  const timer = useDismissTimer(left, onDismiss)
  return (
    <MainToast>
      {left && (
        <Toast
          {...timer}
          tone="success"
          title={t('You left the Page')}
          text={t("You're no longer on {pageName}. A Manager can invite you back.", { pageName: left.name })}
          onDismiss={onDismiss}
        />
      )}
    </MainToast>
  )
}
