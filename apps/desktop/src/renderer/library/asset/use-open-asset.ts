import { sameJson } from '@vellora/records/core/same-json.ts'
import type { LibraryFolder } from '@vellora/records/library/library.ts'
import type { LibraryView, LibraryViewAsset } from '@vellora/records/library/library-view.ts'
import { useRef, useState } from 'react'
import { useUnsavedGuard } from '../../shared/frame/unsaved-edits.ts'
import { WORDS_EDITOR } from './AssetWords.tsx'

type OpenAsset = { readonly asset: LibraryViewAsset; readonly folder: LibraryFolder }

/**
 * The Asset whose sheet is shown. It changes only once edited words are saved or given up, also when another Member
 * replaces or deletes it meanwhile.
 */
export function useOpenAsset({ assets, folders }: LibraryView) {
  const guard = useUnsavedGuard()
  const isAsking = useRef(false)
  /** Saved words are a new Asset; the old one stays on show until a read brings it. */
  const [ids, setIds] = useState<readonly string[]>([])
  const [last, setLast] = useState<OpenAsset>()
  const found = ids.map(wanted => assets.find(({ id }) => id === wanted)).find(Boolean)
  const open = withFolder(found) ?? (last && ids.length > 0 ? afterGoing(last) : undefined)
  if (open && !sameJson(open, last)) setLast(open)
  const asset = open?.asset

  function withFolder(asset: LibraryViewAsset | undefined): OpenAsset | undefined {
    const folder = folders.find(({ id }) => id === asset?.folderId)
    return asset && folder && { asset, folder }
  }

  /** Words that another Member saved are another Asset of the same name. */
  function afterGoing({ asset, folder }: OpenAsset) {
    if (guard.wouldLose('close', WORDS_EDITOR)) return { asset, folder }
    return withFolder(assets.find(({ folderId, name }) => folderId === asset.folderId && name === asset.name))
  }

  function change(assetId: string | undefined) {
    setLast(undefined)
    setIds(assetId ? [assetId] : [])
  }

  async function show(assetId: string | undefined) {
    if (!asset) return change(assetId)
    if (isAsking.current) return
    isAsking.current = true
    const mayLeave = await guard.ask('close', WORDS_EDITOR)
    isAsking.current = false
    if (mayLeave) change(assetId)
  }

  return {
    asset,
    folder: open?.folder,
    toggle: (assetId: string) => void show(assetId === asset?.id ? undefined : assetId),
    show: (assetId: string) => void show(assetId),
    close: () => void show(undefined),
    follow: (newId: string) => setIds(now => [newId, ...now]),
  }
}
