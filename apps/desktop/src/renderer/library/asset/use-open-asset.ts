import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { useRef, useState } from 'react'
import { useUnsavedGuard } from '../../shared/frame/unsaved-edits.ts'
import { WORDS_EDITOR } from './AssetWords.tsx'

/** The Asset whose sheet is shown. It changes only once edited words are saved or given up. */
export function useOpenAsset({ assets }: LibraryView) {
  const guard = useUnsavedGuard()
  const isAsking = useRef(false)
  /** Saved words are a new Asset; the old one stays on show until a read brings it. */
  const [ids, setIds] = useState<readonly string[]>([])
  const asset = ids.map(wanted => assets.find(({ id }) => id === wanted)).find(Boolean)

  async function show(assetId: string | undefined) {
    if (!asset) return setIds(assetId ? [assetId] : [])
    if (isAsking.current) return
    isAsking.current = true
    const mayLeave = await guard.ask('close', WORDS_EDITOR)
    isAsking.current = false
    if (mayLeave) setIds(assetId ? [assetId] : [])
  }

  return {
    asset,
    toggle: (assetId: string) => void show(assetId === asset?.id ? undefined : assetId),
    show: (assetId: string) => void show(assetId),
    close: () => void show(undefined),
    follow: (newId: string) => setIds(now => [newId, ...now]),
  }
}
