import { isRecordId } from '@vellora/records/core/record-id.ts'
import { LibraryCacheError } from './library-cache-error.ts'

/** How the sentence begins for somebody who may not make a Page's Posts. */
export const MAKES_ITS_POSTS = 'Only an Editor or a Manager of the Page can make its Posts'

/** The online service's address of a Version; the Post's id is validated first. */
export function versionPath(postId: string, version: number): string {
  if (isRecordId(postId)) return `/posts/${postId}/versions/${version}`
  throw new LibraryCacheError('The Post has an id the online service would not take.', false)
}
