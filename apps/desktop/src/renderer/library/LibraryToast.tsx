import { t } from '@vellora/records/core/words.ts'
import { classNames } from '../kit/class-names.ts'
import { Spinner } from '../kit/display/Progress.tsx'
import { Toast, ToastButton, ToastProgress } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'
import type { ActionOutcome, Working } from './action-runner.ts'
import type { Downloading } from './asset/use-asset-download.ts'
import { UndoButton } from './UndoButton.tsx'

type LibraryToastProps = {
  readonly said: ActionOutcome | undefined
  readonly working: Working | undefined
  readonly downloading: Downloading | undefined
  readonly onDismiss: () => void
  readonly onUndo: () => void
  readonly onCancelDownload: () => void
}

/** What was just done, or else how far a batch or a download has come. */
export function LibraryToast({
  said,
  working,
  downloading,
  onDismiss,
  onUndo,
  onCancelDownload,
}: LibraryToastProps) {
  const timer = useDismissTimer(said, onDismiss)
  const outcome = said && (
    <Toast
      {...timer}
      className={classNames('lib-toast', said.failed && 'lib-toast-failed')}
      tone={said.failed ? 'error' : 'success'}
      title={said.text}
      onDismiss={onDismiss}
    >
      {said.show && (
        <ToastButton onClick={() => void window.vellora.postDownload.show()}>
          {t('Show in folder')}
        </ToastButton>
      )}
      {Boolean(said.back?.length) && <UndoButton onUndo={onUndo} />}
    </Toast>
  )
  const download = downloading && (
    <Toast
      key="download"
      className="lib-toast"
      mark={<Spinner />}
      title={t('Downloading {name}', { name: downloading.name })}
    >
      <ToastProgress percent={downloading.percent} words={`${downloading.percent}%`} name={t('Downloaded')} />
      <ToastButton onClick={onCancelDownload}>{t('Cancel')}</ToastButton>
    </Toast>
  )
  return <MainToast>{outcome ?? (working ? <WorkingToast {...working} /> : download)}</MainToast>
}

function WorkingToast({ words, done, total }: Working) {
  return (
    <Toast className="lib-toast" mark={<Spinner />} title={words}>
      <ToastProgress
        percent={Math.round((done / total) * 100)}
        words={t('{done} of {total}', { done, total })}
        name={words}
      />
    </Toast>
  )
}
