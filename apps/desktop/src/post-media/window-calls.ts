import { call, push, tryCall } from '@vellora/records/window/window-call.ts'

/** `file` is the first file's name, `folder` the name of the folder that it went into. */
export type SavedFiles = { readonly count: number; readonly file: string; readonly folder: string }

/** `id` is the Post's or the Asset's. Counts bytes, or pictures; `total` is 0 when the storage named no length. */
export type DownloadProgress = {
  readonly pageId: string
  readonly id: string
  readonly received: number
  readonly total: number
}

/** The window's calls that save files of Posts and Assets. Null: the dialog was closed, or the save was cancelled. */
export const POST_DOWNLOAD_CHANNELS = {
  save: tryCall<
    [pageId: string, postId: string, version: number, kind: 'video' | 'pictures', name: string],
    SavedFiles | null
  >('post-download:save'),
  saveAsset: tryCall<[pageId: string, assetId: string, name: string], SavedFiles | null>(
    'post-download:save-asset',
  ),
  /** Shows the file that was saved last in the file manager. */
  show: call<[], void>('post-download:show'),
  cancel: call<[pageId: string, id: string], void>('post-download:cancel'),
  progress: push<DownloadProgress>('post-download:progress'),
}
