import type { UndoFiling } from '@vellora/records/library/filing-outcome.ts'
import type { DropMeasure, FilingDone, PageFilingProgress } from '@vellora/records/library/filing-progress.ts'
import { call, callsTo, push, tryCall } from '@vellora/records/window/window-call.ts'
import type { LibraryViewSource } from '../library-cache/library-source.ts'
import type { MyPagesSource } from '../session/my-pages-source.ts'
import type { AssetActionsSource } from './asset-actions-source.ts'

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

type OfAsset<More extends readonly unknown[] = []> = [pageId: string, assetId: string, ...More]

/** The Library screen's calls. */
export const LIBRARY_CHANNELS = callsTo<MyPagesSource & LibraryViewSource>({
  pages: 'library:pages',
  view: 'library:view',
})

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
export const ASSET_ACTIONS_CHANNELS = callsTo<AssetActionsSource>({
  move: 'asset-actions:move',
  rename: 'asset-actions:rename',
  copy: 'asset-actions:copy',
  remove: 'asset-actions:remove',
  paste: 'asset-actions:paste',
  removeFolder: 'asset-actions:remove-folder',
  makeFolder: 'asset-actions:make-folder',
  moveFolder: 'asset-actions:move-folder',
  renameFolder: 'asset-actions:rename-folder',
})
