import { t, tn } from '@vellora/records/core/words.ts'
import { WHERE_TO_ALLOW } from '@vellora/records/library/filing-progress.ts'
import { useDeferredValue, useRef, useSyncExternalStore } from 'react'
import { useGuides } from '../../guides/GuideProvider.tsx'
import { guideTarget } from '../../guides/guide-targets.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { Spinner } from '../../kit/display/Progress.tsx'
import { Dialog } from '../../kit/layers/Dialog.tsx'
import { Toast, ToastButton, ToastProgress } from '../../kit/layers/Toast.tsx'
import { useDismissTimer } from '../../kit/layers/use-dismiss-timer.ts'
import { Presence } from '../../kit/motion/Presence.tsx'
import { answered } from '../../kit/state/reader.ts'
import { uploadQuestionWords, uploadsOffWords } from '../../logic/library-drops.ts'
import { MainToast } from '../../shared/frame/MainToast.tsx'
import { SYSTEM_SETTINGS_LABEL } from '../../shared/system-settings-label.ts'
import { overMainArea } from '../LibraryDialog.tsx'
import type { PendingUpload } from './filing-store.ts'
import { filingStore } from './library-filing.ts'

type PageProps = { readonly pageId: string }

/** The outcome of the Page's last drop, or else how far the one being filed has come. */
export function FilingToast({ pageId }: PageProps) {
  const {
    said: outcomes,
    filing,
    sent,
    undoing,
    cancelling,
  } = useSyncExternalStore(filingStore.subscribe, filingStore.get)
  const said = outcomes.get(pageId)
  const dismiss = () => filingStore.dismiss(pageId)
  // Whoever comes back after a long upload still finds what can be sent again, and what can't be used.
  const stays = said?.resendId !== undefined || (said?.namesLosses === true && !said.undo)
  const timer = useDismissTimer(stays ? undefined : said, () => filingStore.timeOut(pageId))
  const queueWords =
    filing?.pageId === pageId &&
    tn(filing.count, 'The agent is filing your drop…', 'The agent is filing {count} drops…')
  const percent =
    sent?.pageId === pageId && sent.total > 0 ? Math.floor((sent.sent / sent.total) * 100) : undefined

  const outcome = said && (
    <Toast
      {...(stays ? undefined : timer)}
      className="lib-toast"
      tone={said.undo && !said.namesLosses ? 'success' : 'info'}
      title={said.text}
      text={queueWords}
      onDismiss={dismiss}
    >
      {[WHERE_TO_ALLOW, t(WHERE_TO_ALLOW)].some(sentence => said.text.includes(sentence)) && (
        <ToastButton onClick={() => void openSystemSettings(pageId)}>{t(SYSTEM_SETTINGS_LABEL)}</ToastButton>
      )}
      {said.resendId && (
        <ToastButton onClick={() => filingStore.sendAgain(pageId)}>{t('Send again')}</ToastButton>
      )}
      {said.undo && (
        <ToastButton disabled={undoing} onClick={() => void filingStore.undo(pageId)}>
          {t('Undo')}
        </ToastButton>
      )}
    </Toast>
  )
  const progress = queueWords && (
    <Toast
      key="progress"
      className="lib-toast"
      mark={<Spinner />}
      title={queueWords}
      text={
        sent?.pageId === pageId &&
        sent.isWaiting &&
        t("Vellora can't send anything just now. It goes on by itself as soon as it can.")
      }
    >
      <ToastProgress percent={percent} words={`${percent}%`} name={t('Uploaded')} />
      <ToastButton disabled={cancelling} onClick={() => void filingStore.cancel(pageId)}>
        {t('Cancel')}
      </ToastButton>
    </Toast>
  )
  return <MainToast>{outcome ?? progress}</MainToast>
}

/** Asks about the Page's oldest drop that waits for a yes. A guide would lie over the question, so it is read first. */
export function UploadQuestion({ pageId }: PageProps) {
  const { showing: guide } = useGuides()
  // A moment later, when the guide has given the focus back.
  const guideBefore = useDeferredValue(guide)
  const question = useSyncExternalStore(filingStore.subscribe, () =>
    filingStore.get().asking.find(each => each.pageId === pageId),
  )
  return (
    <Presence>
      {question && !guide && !guideBefore && (
        <QuestionDialog key={question.paths.join('\n')} question={question} />
      )}
    </Presence>
  )
}

/** Without `onChoose`, adding files is off. */
export function DropTip({ onChoose }: { readonly onChoose: (() => void) | undefined }) {
  const shared = { className: 'lib-drop-tip vl-dashed vl-small vl-muted', ...guideTarget('library.drop') }
  const icon = <Icon name="upload" size={18} />
  return onChoose ? (
    <button type="button" {...shared} aria-description={t('Opens your files')} onClick={onChoose}>
      {icon}
      {t(
        'Drop files anywhere. The agent files each one into a Folder. Drag an Asset onto a Folder here to move it.',
      )}
    </button>
  ) : (
    <p {...shared}>
      {icon}
      {t('{uploadsOff} Drag an Asset onto a Folder here to move it.', { uploadsOff: uploadsOffWords() })}
    </p>
  )
}

function QuestionDialog({ question }: { readonly question: PendingUpload }) {
  const upload = useRef<HTMLButtonElement>(null)
  const { title, lead } = uploadQuestionWords(question.measure)
  const decline = () => filingStore.answer(question, false)
  return (
    <Dialog
      {...overMainArea()}
      title={title}
      text={lead}
      initialFocus={upload}
      onClose={decline}
      foot={
        <>
          <Button variant="ghost" onClick={decline}>
            {t('Cancel')}
          </Button>
          <Button ref={upload} variant="primary" onClick={() => filingStore.answer(question, true)}>
            {t('Upload')}
          </Button>
        </>
      }
    />
  )
}

async function openSystemSettings(pageId: string) {
  const answer = await answered(
    () => window.vellora.macAccess.openSystemSettings('files-and-folders'),
    value => t('Vellora could not open System Settings: {problem}', { problem: value }),
  )
  if (!answer.ok) filingStore.say(pageId, answer.message)
}
