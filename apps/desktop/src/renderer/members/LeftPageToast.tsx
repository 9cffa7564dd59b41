import { t } from '@vellora/records/core/words.ts'
import { MainToast } from '../frame/MainToast.tsx'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'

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
