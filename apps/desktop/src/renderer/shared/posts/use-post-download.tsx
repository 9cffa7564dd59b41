import { t } from '@vellora/records/core/words.ts'
import { useEffect, useState } from 'react'
import { Toast, ToastProgress } from '../../kit/layers/Toast.tsx'
import { useDismissTimer } from '../../kit/layers/use-dismiss-timer.ts'
import { answered } from '../../kit/state/reader.ts'
import { type DownloadToast, downloadToast } from './download-toast.ts'
import type { VersionRef } from './media-addresses.ts'

export type DownloadKind = 'video' | 'pictures'

/** Saves one Version at a time. The caller places `toast`, which shows the progress and then the outcome. */
export function usePostDownload() {
  const { postDownload } = window.vellora
  const [saving, setSaving] = useState<VersionRef>()
  const [percent, setPercent] = useState(0)
  const [result, setResult] = useState<DownloadToast>()
  const timer = useDismissTimer(result, () => setResult(undefined))

  useEffect(() => {
    if (!saving) return
    return window.vellora.postDownload.onProgress(({ pageId, id, received, total }) => {
      if (pageId === saving.pageId && id === saving.postId && total > 0)
        setPercent(Math.floor((100 * received) / total))
    })
  }, [saving])

  async function save(ask: VersionRef, kind: DownloadKind, name: string): Promise<void> {
    if (saving) return
    setSaving(ask)
    setPercent(0)
    setResult(undefined)
    setResult(
      downloadToast(await answered(() => postDownload.save(ask.pageId, ask.postId, ask.version, kind, name))),
    )
    setSaving(undefined)
  }

  const progress = saving && (
    <Toast
      key="progress"
      tone="info"
      title={t('Downloading the Post')}
      action={{ label: t('Cancel'), onPress: () => void postDownload.cancel(saving.pageId, saving.postId) }}
    >
      <ToastProgress percent={percent} name={t('Downloaded')} words={`${percent}%`} />
    </Toast>
  )
  const outcome = result && (
    <Toast
      key="outcome"
      {...timer}
      tone={result.tone}
      title={result.title}
      text={result.text}
      action={
        result.show ? { label: t('Show in folder'), onPress: () => void postDownload.show() } : undefined
      }
      onDismiss={() => setResult(undefined)}
    />
  )
  return { isSaving: saving !== undefined, save, toast: progress ?? outcome }
}
