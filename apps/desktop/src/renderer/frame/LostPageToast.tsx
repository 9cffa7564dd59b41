import { t } from '@vellora/records/core/words.ts'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'

type LostPageToastProps = {
  readonly lost: { readonly name: string } | undefined
  readonly onDismiss: () => void
}

/** The frame goes on with another Page, which looks much the same. */
export function LostPageToast({ lost, onDismiss }: LostPageToastProps) {
  const timer = useDismissTimer(lost, onDismiss)
  return (
    <MainToast>
      {lost && (
        <Toast
          {...timer}
          title={t("You're no longer on {pageName}", { pageName: lost.name })}
          text={t('A Manager removed you, or deleted the Page.')}
          onDismiss={onDismiss}
        />
      )}
    </MainToast>
  )
}
