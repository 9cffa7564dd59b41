import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { createStore } from '../../kit/state/store.ts'
import { forgetWithPerson } from '../../shared/person-stores.ts'
import { type GatheredItems, gatherItems, type LibraryItem } from '../library-items.ts'

/** A snapshot of items as they were when they were copied or cut. */
export type LibraryClip = GatheredItems & { readonly mode: 'copy' | 'cut'; readonly pageId: string }

/** Outlives the screen, so that what is copied on one Page can be pasted on another. */
export const libraryClipboard = createStore<{ readonly clip: LibraryClip | undefined }>({ clip: undefined })
forgetWithPerson(() => libraryClipboard.set({ clip: undefined }))

export function clipOf(
  mode: LibraryClip['mode'],
  pageId: string,
  items: readonly LibraryItem[],
  view: LibraryView,
): LibraryClip {
  return { mode, pageId, ...gatherItems(view, items) }
}
