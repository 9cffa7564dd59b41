/*
 * Works out the small picture that stands for a Post in a list, only reading from the store. The
 * newest Version decides, unless the caller already has a face at hand: its cover comes first,
 * then its pictures. A Post without a Version, or with neither of these, gets an empty object, not
 * an error.
 */
import {
  PICTURE_STACK_DEPTH,
  type PostCoverRef,
  type PostPicturesRef,
} from '@vellora/records/posts/post-thumbnail.ts'
import { narrowed, type RowOf, type Store } from '../../base/database.ts'
import { pipelines } from '../pipelines.ts'
import { picturesOf } from './post-choices.ts'
import { type Post, type PostVersion, postVersions } from './posts.ts'

export type Thumbnail = { readonly cover?: PostCoverRef; readonly pictures?: PostPicturesRef }

/** What a list shows of a Version. */
const versionFaces = narrowed(postVersions, 'postId', 'number', 'captions', 'editedCaptions', 'cover')
type VersionFace = RowOf<typeof versionFaces>

export function latestFace(store: Store, postId: string): VersionFace | undefined {
  return store.list(versionFaces, { postId }, 'number DESC LIMIT 1')[0]
}

/** What a Post is shown by: the cover of its newest Version, or its first pictures. */
export function thumbnailOf(
  store: Store,
  { id: postId, pipelineId }: Pick<Post, 'id' | 'pipelineId'>,
  face: Pick<VersionFace, 'number' | 'cover'> | undefined = latestFace(store, postId),
): Thumbnail {
  // A caller that passes undefined also sets off the lookup, so this means that the Post has no
  // Version.
  if (!face) return {}
  const { number } = face
  const cover = coverOf(face)
  if (cover) return { cover }
  const pictures = picturesOf(store, postId, number)
  const [front] = pictures
  if (!front) return {}
  // `count` below stays the full number: at a depth of 3, seven pictures give a count of 7 and
  // three numbers here.
  const first = pictures.slice(0, PICTURE_STACK_DEPTH).map(picture => picture.number)
  const ratio = store.find(pipelines, { id: pipelineId })?.format === 'story' ? '9:16' : '4:5'
  const says = front.says === null ? {} : { says: front.says }
  return { pictures: { version: number, count: pictures.length, ratio, first, ...says } }
}

export function coverOf({ number, cover }: Pick<PostVersion, 'number' | 'cover'>): PostCoverRef | undefined {
  return cover ? { version: number, source: cover.source, ms: cover.ms, bytes: cover.bytes } : undefined
}
