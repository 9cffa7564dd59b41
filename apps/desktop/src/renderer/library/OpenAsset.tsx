import { t } from '@vellora/records/core/words.ts'
import { usedByAsset } from '@vellora/records/library/library-use.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { useEffect, useRef } from 'react'
import { Presence } from '../kit/motion/Presence.tsx'
import { shortName } from '../logic/library.ts'
import { AssetSheet } from './asset/AssetSheet.tsx'
import type { WordsSaved } from './asset/AssetWords.tsx'
import type { useAssetDownload } from './asset/use-asset-download.ts'
import type { useOpenAsset } from './asset/use-open-asset.ts'
import { freeAssetName } from './filing/paste-plan.ts'
import { focusOpenView } from './LibraryDialogs.tsx'
import type { LibraryActions } from './library-actions.ts'
import { itemKey } from './library-items.ts'

type OpenAssetProps = {
  readonly page: MyPage
  readonly view: LibraryView
  readonly sheet: ReturnType<typeof useOpenAsset>
  readonly downloads: ReturnType<typeof useAssetDownload>
  readonly actions: LibraryActions
  readonly mayChange: boolean
  readonly reload: () => void
}

/** The sheet of the Asset that is open, if one is. */
export function OpenAsset({ page, view, sheet, downloads, actions, mayChange, reload }: OpenAssetProps) {
  const { asset, folder } = sheet
  const lastOpen = useRef<string>(undefined)
  useEffect(() => {
    if (asset) lastOpen.current = asset.id
  }, [asset])
  const wordsPlace = asset && { folderId: asset.folderId, name: freeAssetName(view, asset) }

  function onWordsSaved({ assetId, oldKept, isApart }: WordsSaved) {
    sheet.follow(assetId)
    if (oldKept)
      actions.say(
        t('The words were saved, but the old file could not be deleted. Both are in the Library.'),
        { failed: true },
      )
    if (isApart)
      actions.say(
        t('Someone has changed or deleted this file meanwhile, so your words were saved as {name}.', {
          name: shortName(wordsPlace?.name ?? ''),
        }),
      )
    reload()
  }

  return (
    <Presence onLeft={() => focusAfter(lastOpen.current)}>
      {asset && folder && wordsPlace && (
        <AssetSheet
          asset={asset}
          page={page}
          folder={folder}
          use={usedByAsset(view, view.pipelines, asset.id)}
          canChange={mayChange}
          mayDraw={mayChange}
          saving={downloads.savingId === asset.id}
          onDownload={() => downloads.download(asset)}
          onAction={kind => actions.open({ kind, assetId: asset.id })}
          wordsPlace={wordsPlace}
          onWordsSaved={onWordsSaved}
          onClose={sheet.close}
        />
      )}
    </Presence>
  )
}

/** The sheet gives the focus back to the first file that was opened; others may have followed in it. */
function focusAfter(assetId: string | undefined): void {
  const key = assetId && itemKey({ kind: 'asset', id: assetId })
  const isOnFile = document.activeElement?.closest('.lib-entry') != null
  if (key && isOnFile)
    document
      .querySelector<HTMLElement>(`.lib-entry[data-key="${key}"] button`)
      ?.focus({ preventScroll: true })
  focusOpenView()
}
