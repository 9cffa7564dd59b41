import type { UndoFiling } from '@vellora/records/library/filing-outcome.ts'
import type { DropMeasure, FilingDone, PageFilingProgress } from '@vellora/records/library/filing-progress.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { call, push, tryCall } from '@vellora/records/window/window-call.ts'

/** `cut`: the file goes on past `text`. */
export type TextPreview = { readonly text: string; readonly cut: boolean }

/** Where edited words go when their Asset is not there any more. */
export type WordsPlace = { readonly folderId: string; readonly name: string }

/**
 * `assetId` is the new Asset; `oldKept` says that the old one could not be deleted, and `isApart` that it was gone, so
 * that the words are a file of their own.
 */
export type TextSaved =
  | { readonly ok: true; readonly assetId: string; readonly oldKept: boolean; readonly isApart?: true }
  | { readonly ok: false; readonly message: string }

export type CopiedTo = { readonly pageName: string; readonly folderName: string }

type OfAsset<More extends readonly unknown[] = []> = [pageId: string, assetId: string, ...More]
type OfFolder<More extends readonly unknown[] = []> = [pageId: string, folderId: string, ...More]

/** The Library screen's calls. */
export const LIBRARY_CHANNELS = {
  /** The signed-in person's Pages. */
  pages: tryCall<[], readonly MyPage[]>('library:pages'),
  /** With `newest`, only so many Assets. */
  view: tryCall<[pageId: string, newest?: number], LibraryView>('library:view'),
}

/** The window's calls about the small pictures that it drew of Assets. */
export const LIBRARY_THUMBNAIL_CHANNELS = {
  /** A `data:` address. */
  read: call<OfAsset, string | null>('library:thumbnail'),
  keep: call<OfAsset<[picture: Uint8Array]>, boolean>('library:keep-thumbnail'),
}

/** The window's calls that read and save a text Asset. */
export const LIBRARY_TEXT_CHANNELS = {
  read: call<OfAsset, TextPreview | null>('library:text'),
  save: call<OfAsset<[text: string, otherwise: WordsPlace]>, TextSaved>('library:save-text'),
}

/** The window's calls that file dropped files. */
export const LIBRARY_FILING_CHANNELS = {
  file: tryCall<[pageId: string, paths: readonly string[]], FilingDone>('library-filing:file'),
  choose: tryCall<[], readonly string[]>('library-filing:choose'),
  measure: tryCall<[pageId: string, paths: readonly string[]], DropMeasure>('library-filing:measure'),
  cancel: tryCall<[pageId: string], null>('library-filing:cancel'),
  resend: tryCall<[pageId: string, resendId: string], FilingDone>('library-filing:resend'),
  undo: tryCall<[pageId: string, added: UndoFiling], null>('library-filing:undo'),
  progress: push<PageFilingProgress>('library-filing:progress'),
}

/**
 * The window's calls that change Assets and Folders. A `parentId` of null is the top of the Library. `paste` and
 * `makeFolder` answer the new id.
 */
export const ASSET_ACTIONS_CHANNELS = {
  move: tryCall<OfAsset<[folderId: string]>, null>('asset-actions:move'),
  rename: tryCall<OfAsset<[name: string]>, null>('asset-actions:rename'),
  copy: tryCall<OfAsset<[toPageId: string]>, CopiedTo>('asset-actions:copy'),
  remove: tryCall<OfAsset, null>('asset-actions:remove'),
  paste: tryCall<OfAsset<[toPageId: string, folderId: string, name: string | null]>, string>(
    'asset-actions:paste',
  ),
  removeFolder: tryCall<OfFolder<[holds: readonly string[]]>, null>('asset-actions:remove-folder'),
  makeFolder: tryCall<[pageId: string, name: string, parentId: string | null], string>(
    'asset-actions:make-folder',
  ),
  moveFolder: tryCall<OfFolder<[parentId: string | null]>, null>('asset-actions:move-folder'),
  renameFolder: tryCall<OfFolder<[name: string]>, null>('asset-actions:rename-folder'),
}
