import { typedText } from '@vellora/records/core/parsed.ts'
import type { Store } from '../../base/database.ts'
import { notFound, refuse } from '../../base/refusal.ts'
import { type AssetRow, assets, type FolderRow, folders, libraryRooms } from '../../domain/library.ts'
import type { PageCall } from '../../http/route.ts'

/** The Asset in the path; one whose upload is unfinished counts only with `'any'`. */
export function assetAsked({ service, page, path }: PageCall, which?: 'any'): AssetRow {
  const asset = service.store.find(assets, { id: path('assetId'), pageId: page.id })
  return asset && (which === 'any' || asset.fileId !== null) ? asset : notFound()
}

/** The Folder that a body names. */
export function folderNamed(store: Store, pageId: string, folderId: unknown): FolderRow {
  return store.find(folders, { id: typedText(folderId), pageId }) ?? refuse(404, 'folder_not_found')
}

/** Refuses what the Library has no room for. Unfinished uploads count too. */
export function requireRoom(store: Store, pageId: string, moreBytes: number): void {
  const { maxBytes } = store.find(libraryRooms, { pageId }) ?? {}
  if (maxBytes === undefined) return
  const heldBytes = store.list(assets, { pageId }).reduce((sum, { size }) => sum + size, 0)
  if (heldBytes + moreBytes > maxBytes) refuse(413, 'library_full', { heldBytes, maxBytes })
}
