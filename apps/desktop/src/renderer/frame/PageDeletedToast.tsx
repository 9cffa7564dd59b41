import { t } from '@vellora/records/core/words.ts'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'

type PageDeletedToastProps = {
  readonly deleted: { readonly name: string } | undefined
  readonly onDismiss: () => void
}

export function PageDeletedToast({ deleted, onDismiss }: PageDeletedToastProps) {
  const timer = useDismissTimer(deleted, onDismiss)
  return (
    <MainToast>
      {deleted && (
        <Toast
          {...timer}
          tone="success"
          title={t('{name} was deleted', { name: deleted.name })}
          text={t('Posts already published stay on each platform.')}
          onDismiss={onDismiss}
        />
      )}
    </MainToast>
  )
}
