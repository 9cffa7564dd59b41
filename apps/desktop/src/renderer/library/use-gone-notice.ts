import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { useEffect, useRef } from 'react'
import { goneFromLibraryWords } from '../logic/library.ts'
import { filingStore } from './filing/library-filing.ts'
import type { LibraryActions } from './library-actions.ts'

type Opened = { readonly id: string } | undefined

/** Says why the open Folder or Asset has left the screen. What the person deletes leaves it before `read` knows. */
export function useGoneNotice(
  read: LibraryView,
  open: { readonly folder: Opened; readonly asset: Opened },
  say: LibraryActions['say'],
): void {
  const last = useRef(open)

  useEffect(() => {
    const { folder, asset } = last.current
    last.current = open
    const { assetIds = [], folderIds = [] } = filingStore.get().takenBack ?? {}
    const hasGone = (was: Opened, now: Opened, known: readonly { readonly id: string }[]) =>
      was && !now && ![...known.map(({ id }) => id), ...assetIds, ...folderIds].includes(was.id)
    if (hasGone(folder, open.folder, read.folders)) say(goneFromLibraryWords('folder'))
    else if (hasGone(asset, open.asset, read.assets)) say(goneFromLibraryWords('asset'))
  })
}
