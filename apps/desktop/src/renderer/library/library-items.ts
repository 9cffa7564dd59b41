import type { LibraryFolder } from '@vellora/records/library/library.ts'
import { folderAndInside } from '@vellora/records/library/library-tree.ts'
import type { LibraryView, LibraryViewAsset } from '@vellora/records/library/library-view.ts'

export type LibraryItem = { readonly kind: 'folder' | 'asset'; readonly id: string }

export type ItemSet = {
  readonly folders: readonly LibraryFolder[]
  readonly assets: readonly LibraryViewAsset[]
}

/** Items with all that they hold. `top` has the Folders taken, and the Assets that none of them brings along. */
export type GatheredItems = ItemSet & { readonly top: ItemSet }

/** What an item's element carries in `data-key`. */
export function itemKey({ kind, id }: LibraryItem): string {
  return `${kind === 'asset' ? 'a' : 'f'}:${id}`
}

export function itemOfKey(key: string): LibraryItem {
  return { kind: key.startsWith('a:') ? 'asset' : 'folder', id: key.slice(2) }
}

/** Items that are not in the Library any more are passed over. */
export function gatherItems(
  { folders, assets }: Pick<LibraryView, 'folders' | 'assets'>,
  items: readonly LibraryItem[],
): GatheredItems {
  const ids = new Set(items.map(({ id }) => id))
  const topFolders = folders.filter(({ id }) => ids.has(id))
  const inside = new Set(topFolders.flatMap(({ id }) => [...folderAndInside(folders, id)]))
  return {
    top: {
      folders: topFolders,
      assets: assets.filter(({ id, folderId }) => ids.has(id) && !inside.has(folderId)),
    },
    folders: folders.filter(({ id }) => inside.has(id)),
    assets: assets.filter(({ id, folderId }) => ids.has(id) || inside.has(folderId)),
  }
}

/** The top items, less the Folders that lie inside another one of them. */
export function outermostItems({ top, folders }: GatheredItems): ItemSet {
  const gathered = new Set(folders.map(({ id }) => id))
  return { assets: top.assets, folders: top.folders.filter(({ parentId }) => !gathered.has(parentId ?? '')) }
}

export function bytesOf({ assets }: ItemSet): number {
  return assets.reduce((sum, { size }) => sum + size, 0)
}
