import type { AddonInstalls } from '@vellora/records/addons/install-standings.ts'
import { useEffect, useState } from 'react'
import { Toast, type ToastTone } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'

type AddonToast = { readonly tone: ToastTone; readonly title: string; readonly text: string }

/** Outlives the page, so that a job's end is announced once however often the page is opened. */
let lastNewsShown = 0

/** The page's one toast, which also tells the installer's news. Each goes by itself: a failure stays on its card. */
export function useAddonToast(news: AddonInstalls['news'] | undefined) {
  const [shown, showToast] = useState<AddonToast>()
  const dismiss = () => showToast(undefined)
  const timer = useDismissTimer(shown, dismiss)

  useEffect(() => {
    if (!news || news.seq <= lastNewsShown) return
    lastNewsShown = news.seq
    const tone = news.kind === 'failed' ? 'error' : 'success'
    showToast({ tone, title: news.title, text: news.words })
  }, [news])

  const toast = <MainToast>{shown && <Toast {...timer} {...shown} onDismiss={dismiss} />}</MainToast>
  return { toast, showToast }
}
