/*
 * Turns the one dialog the actions hold into the component for its kind and looks up what it is
 * about in the current view. When that is gone, it says so and closes the dialog. Once a dialog
 * has left, focus that was lost with it goes to the open view in the rail.
 */
import { t } from '@vellora/records/core/words.ts'
import { type ReactNode, useEffect } from 'react'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { Presence } from '../kit/motion/Presence.tsx'
import type { OpenDialog } from './action-runner.ts'
import {
  CopyAssetDialog,
  DeleteAssetDialog,
  MoveAssetDialog,
  RenameAssetDialog,
} from './asset/AssetDialogs.tsx'
import { MoveFolderDialog, NewFolderDialog, RenameFolderDialog } from './FolderDialogs.tsx'
import type { DialogBase } from './LibraryDialog.tsx'
import { gatherItems } from './library-items.ts'
import { DeleteManyDialog, MoveManyDialog, PropertiesDialog } from './ManyDialogs.tsx'

/**
 * `newFolder` is handled apart, because it is about a place and not an item.
 */
const DIALOGS = {
  move: MoveAssetDialog,
  rename: RenameAssetDialog,
  copy: CopyAssetDialog,
  delete: DeleteAssetDialog,
  moveFolder: MoveFolderDialog,
  renameFolder: RenameFolderDialog,
  deleteMany: DeleteManyDialog,
  moveMany: MoveManyDialog,
  properties: PropertiesDialog,
}

type LibraryDialogsProps = DialogBase & { readonly pageId: string }

/** The open dialog, for as long as what it is about is in the Library. */
export function LibraryDialogs(props: LibraryDialogsProps) {
  const { dialog, error, busy, say, close } = props.actions
  const shown = dialog && dialogFor(dialog, props)
  // Not while busy: a delete or move may take its own item out of the view before it has finished.
  const isOrphan = dialog !== undefined && !shown && !busy

  useEffect(() => {
    if (!isOrphan) return
    // An error of the action goes before the general words, as the dialog that would show it is
    // gone.
    say(error ?? t('Someone has changed or deleted it meanwhile.'), { failed: true })
    close()
  }, [isOrphan, error, say, close])

  return <Presence onLeft={focusOpenView}>{shown}</Presence>
}

/** The control that opened a dialog may have gone with what the dialog moved or deleted. */
export function focusOpenView(): void {
  takeLostFocus(document.querySelector('.lib-rail [aria-current]'))
}

function dialogFor(dialog: OpenDialog, { view, actions, pageId }: LibraryDialogsProps): ReactNode {
  const base = { view, actions }
  if (dialog.kind === 'newFolder') return <NewFolderDialog {...base} parentId={dialog.parentId} />
  if ('items' in dialog) {
    const Many = DIALOGS[dialog.kind]
    // The dialog stays as long as at least one of the items is left.
    const { top } = gatherItems(view, dialog.items)
    if (top.folders.length + top.assets.length === 0) return undefined
    return <Many {...base} pageId={pageId} items={dialog.items} />
  }
  if ('folderId' in dialog) {
    const OfFolder = DIALOGS[dialog.kind]
    const folder = view.folders.find(({ id }) => id === dialog.folderId)
    // The key gives each Folder a fresh dialog, so typed text or a chosen place does not carry
    // over.
    return folder && <OfFolder key={folder.id} {...base} folder={folder} />
  }
  const OfAsset = DIALOGS[dialog.kind]
  const asset = view.assets.find(({ id }) => id === dialog.assetId)
  return asset && <OfAsset key={asset.id} {...base} asset={asset} />
}
