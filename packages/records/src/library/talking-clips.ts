import { ownValue } from '../core/own-value.ts'
import type { LibraryAsset } from './library.ts'
import type { LibraryContents } from './library-cache.ts'
import type { PipelineLink } from './library-use.ts'
import { musicFolderOf, ownAssetsOf } from './pipeline-assets.ts'

/** The videos that a Talking Post may be made from. */
export function talkingClipsOf(
  contents: LibraryContents,
  links: readonly PipelineLink[],
): readonly LibraryAsset[] {
  const music = musicFolderOf(contents.folders, links)
  return ownAssetsOf(contents, links).filter(
    ({ type, folderId }) => type === 'video' && folderId !== music?.id,
  )
}

/** The clip of a Post: its own when it has one already, else the first that no other Post has. */
export function pickTalkingClip(
  clipIds: readonly string[],
  clipsMade: Readonly<Record<string, string>>,
  postId: string,
): string | undefined {
  const own = ownValue(clipsMade, postId)
  if (own !== undefined && clipIds.includes(own)) return own
  const others = Object.entries(clipsMade).filter(([id]) => id !== postId)
  const taken = new Set(others.map(([, clipId]) => clipId))
  return clipIds.find(id => !taken.has(id))
}
