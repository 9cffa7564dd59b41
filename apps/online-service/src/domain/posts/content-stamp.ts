import { createHash } from 'node:crypto'
import type { Store } from '../../base/database.ts'
import { type PostVersion, versionFiles } from './posts.ts'

/** Changes with all of a Version that people can edit, so that nobody approves what they have not seen. */
export function contentStamp(
  store: Store,
  { postId, number, editedCaptions, cover, reel }: PostVersion,
): string {
  const files = store
    .list(versionFiles, { postId, version: number }, 'kind, number')
    .map(({ kind, number: place, fileId }) => [kind, place, fileId])
  return createHash('sha256')
    .update(JSON.stringify([editedCaptions, cover, reel, files]))
    .digest('hex')
    .slice(0, 16)
}
