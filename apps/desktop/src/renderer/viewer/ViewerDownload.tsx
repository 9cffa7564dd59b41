import { t } from '@vellora/records/core/words.ts'
import { useEffect, useState } from 'react'
import { answered } from '../kit/reader.ts'
import { Toast, ToastProgress } from '../kit/Toast.tsx'
import { useDismissTimer } from '../kit/use-dismiss-timer.ts'
import { type DownloadToast, downloadToast } from '../shared/download-toast.ts'
import type { VersionAsk } from '../shared/media-addresses.ts'
import { ViewerButton } from './ViewerDialog.tsx'

/** The download button and its toast. The button is offered once the Post's `name` is known. */
export function ViewerDownload({
  ask,
  name,
}: {
  readonly ask: VersionAsk
  readonly name: string | undefined
}) {
  const { postDownload } = window.vellora
  const [saving, setSaving] = useState<VersionAsk>()
  const [percent, setPercent] = useState(0)
  const [told, tell] = useState<DownloadToast>()
  const timer = useDismissTimer(told, () => tell(undefined))

  useEffect(() => {
    if (!saving) return
    return window.vellora.postDownload.onProgress(({ pageId, id, received, total }) => {
      if (pageId === saving.pageId && id === saving.postId && total > 0)
        setPercent(Math.floor((100 * received) / total))
    })
  }, [saving])

  async function save(fileName: string) {
    if (saving) return
    setSaving(ask)
    setPercent(0)
    tell(undefined)
    tell(
      downloadToast(
        await answered(() => postDownload.save(ask.pageId, ask.postId, ask.version, 'video', fileName)),
      ),
    )
    setSaving(undefined)
  }

  return (
    <>
      {name !== undefined && (
        <ViewerButton
          className="viewer-download"
          icon="download"
          name={saving ? t('Downloading') : t('Download')}
          aria-disabled={saving !== undefined}
          aria-busy={saving !== undefined}
          onClick={() => void save(name)}
        />
      )}
      <div className="viewer-toast">
        {saving && (
          <Toast
            tone="info"
            title={t('Downloading the Post')}
            action={{
              label: t('Cancel'),
              onPress: () => void postDownload.cancel(saving.pageId, saving.postId),
            }}
          >
            <ToastProgress percent={percent} name={t('Downloaded')} words={`${percent}%`} />
          </Toast>
        )}
        {told && (
          <Toast
            {...timer}
            tone={told.tone}
            title={told.title}
            text={told.text}
            action={
              told.show ? { label: t('Show in folder'), onPress: () => void postDownload.show() } : undefined
            }
            onDismiss={() => tell(undefined)}
          />
        )}
      </div>
    </>
  )
}
