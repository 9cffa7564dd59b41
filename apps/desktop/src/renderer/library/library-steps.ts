import { folderAndInside } from '@vellora/records/library/library-tree.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import type { VelloraApi } from '../../bridge/api.ts'
import type { PastePlace, PasteStep } from './filing/paste-plan.ts'

export type LibraryStep =
  | (PasteStep & {
      /** Of a step of Undo: the Folder that its item was moved into, null for the top of the Library. */
      readonly movedInto?: string | null
    })
  | { readonly kind: 'remove'; readonly assetId: string; readonly name: string }
  | {
      readonly kind: 'removeFolder'
      readonly folderId: string
      readonly name: string
      /** The ids of what the person was told would go too. */
      readonly holds: readonly string[]
    }

/** Makes the calls of one run of steps, and remembers the Folders that they make for the steps that follow. */
export function stepCaller(assets: VelloraApi['assets'], pageId: string) {
  const made = new Map<string, string>()
  const idOf = (place: PastePlace) => ('id' in place ? place.id : (made.get(place.made) ?? ''))

  return async (step: LibraryStep): Promise<WindowCallAnswer<unknown>> => {
    switch (step.kind) {
      case 'move':
        return assets.move(pageId, step.assetId, step.folderId)
      case 'moveFolder':
        return assets.moveFolder(pageId, step.folderId, step.parentId)
      case 'copy':
        return assets.paste(
          step.fromPageId,
          step.assetId,
          pageId,
          idOf(step.into),
          step.isRenamed ? step.name : null,
        )
      case 'remove':
        return assets.remove(pageId, step.assetId)
      case 'removeFolder':
        return assets.removeFolder(pageId, step.folderId, step.holds)
      case 'makeFolder': {
        const answer = await assets.makeFolder(pageId, step.name, step.parent && idOf(step.parent))
        if (answer.ok) made.set(step.from, answer.value)
        return answer
      }
    }
  }
}

/** The Library as it will be after a step. What a step adds shows only with the next read. */
export function viewAfter(view: LibraryView, step: LibraryStep): LibraryView {
  const { folders, assets } = view
  switch (step.kind) {
    case 'move':
      return {
        ...view,
        assets: assets.map(asset =>
          asset.id === step.assetId ? { ...asset, folderId: step.folderId } : asset,
        ),
      }
    case 'moveFolder': {
      const parentId = step.parentId ?? undefined
      return {
        ...view,
        folders: folders.map(folder => (folder.id === step.folderId ? { ...folder, parentId } : folder)),
      }
    }
    case 'remove':
      return { ...view, assets: assets.filter(({ id }) => id !== step.assetId) }
    case 'removeFolder': {
      const gone = folderAndInside(folders, step.folderId)
      return {
        ...view,
        folders: folders.filter(({ id }) => !gone.has(id)),
        assets: assets.filter(({ folderId }) => !gone.has(folderId)),
      }
    }
    case 'copy':
    case 'makeFolder':
      return view
  }
}

/** The step that puts a move back, given the Library before it. Other steps have none. */
export function stepBack({ folders, assets }: LibraryView, step: LibraryStep): readonly LibraryStep[] {
  if (step.kind === 'move') {
    const movedInto = step.folderId
    return assets
      .filter(({ id }) => id === step.assetId)
      .map(({ folderId }) => ({ ...step, folderId, movedInto }))
  }
  if (step.kind !== 'moveFolder') return []
  const movedInto = step.parentId
  return folders
    .filter(({ id }) => id === step.folderId)
    .map(({ parentId = null }) => ({ ...step, parentId, movedInto }))
}

/** Whether what a step of Undo would put back was moved on meanwhile. */
export function wasMovedSince({ folders, assets }: LibraryView, step: LibraryStep): boolean {
  if (step.kind === 'move') {
    return assets.some(({ id, folderId }) => id === step.assetId && folderId !== step.movedInto)
  }
  if (step.kind !== 'moveFolder') return false
  return folders.some(({ id, parentId = null }) => id === step.folderId && parentId !== step.movedInto)
}
