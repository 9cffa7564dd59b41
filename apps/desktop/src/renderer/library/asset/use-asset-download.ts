import type { LibraryAsset } from '@vellora/records/library/library.ts'
import { useRef, useState } from 'react'
import { answered } from '../../kit/state/reader.ts'
import { downloadToast } from '../../shared/posts/download-toast.ts'
import type { LibraryActions } from '../library-actions.ts'

export type Downloading = { readonly name: string; readonly percent?: number }

/** Saves one Library video at a time onto this Computer. `downloading` is set once its save dialog has been answered. */
export function useAssetDownload({ say, dismiss }: LibraryActions) {
  const { postDownload } = window.vellora
  const running = useRef<LibraryAsset>(undefined)
  const [savingId, setSavingId] = useState<string>()
  const [downloading, setDownloading] = useState<Downloading>()

  async function download(asset: LibraryAsset) {
    if (running.current) return
    const { pageId, id, name } = asset
    running.current = asset
    setSavingId(id)
    dismiss()
    const stopListening = postDownload.onProgress(({ id: of, received, total }) => {
      if (of === id)
        setDownloading({ name, percent: total > 0 ? Math.floor((received / total) * 100) : undefined })
    })
    const outcome = downloadToast(await answered(() => postDownload.saveAsset(pageId, id, name)))
    stopListening()
    running.current = undefined
    setSavingId(undefined)
    setDownloading(undefined)
    if (outcome) say(outcome.text, { failed: outcome.tone === 'error', show: outcome.show })
  }

  return {
    savingId,
    downloading,
    download: (asset: LibraryAsset) => void download(asset),
    cancel: () => void (running.current && postDownload.cancel(running.current.pageId, running.current.id)),
  }
}
