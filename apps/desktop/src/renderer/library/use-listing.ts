/*
 * Derives what the screen draws of a Library: the listing, the Folder rows, the rail and the order
 * of their keys. The Folder is looked up first and its id steers the rest. The result is memoised,
 * so it keeps its identity until one of the values it was built from changes.
 */
import { foldersIn } from '@vellora/records/library/library-tree.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { useMemo } from 'react'
import {
  folderAssetCounts,
  type LibraryQuery,
  type LibrarySort,
  libraryFolderView,
  searchWords,
  sortedFolders,
} from '../logic/library-listing.ts'
import { railRows } from './LibraryRail.tsx'
import { itemKey } from './library-items.ts'

/** What the screen shows of a Library. A Folder that is not in it (yet, or any more) shows All. */
export function useListing(
  view: LibraryView,
  wantedFolderId: string | undefined,
  query: LibraryQuery,
  sort: LibrarySort,
) {
  const folder = view.folders.find(({ id }) => id === wantedFolderId)
  const counts = useMemo(() => folderAssetCounts(view), [view])

  return useMemo(() => {
    const listing = libraryFolderView(view, folder?.id, query, sort)
    // Choosing a type counts as a search even when no words are typed, and a search hides the
    // Folder rows.
    const isSearch = listing.type !== undefined || searchWords(query.query).length > 0
    const folders = isSearch ? [] : sortedFolders(foldersIn(view.folders, folder?.id ?? null))
    const rail = railRows(view, folder?.id)
    const folderKey = ({ id }: { readonly id: string }) => itemKey({ kind: 'folder', id })
    return {
      folder,
      counts,
      listing,
      isSearch,
      folders,
      rail,
      homes: folder ? undefined : new Map(view.folders.map(each => [each.id, each])),
      order: {
        // Follows the drawn order, Folders before Assets; in a search the Folder part is empty.
        main: () => [
          ...folders.map(folderKey),
          ...listing.assets.map(({ id }) => itemKey({ kind: 'asset', id })),
        ],
        rail: () => rail.map(row => folderKey(row.folder)),
      },
    }
  }, [view, folder, counts, query, sort])
}
