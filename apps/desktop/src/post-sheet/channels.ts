import { tryCall } from '@vellora/records/core/window-call.ts'

export const POST_SHEET_CHANNELS = {
  /** Answers a Version's cover, or one of the frames it may be chosen from, as a `data:` address. */
  readCover: tryCall<[pageId: string, postId: string, version: number, frame?: number], string>(
    'post-sheet:read-cover',
  ),
}
