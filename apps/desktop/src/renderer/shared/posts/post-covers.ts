import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import type { ThumbnailCover } from '../../logic/posts/post-kinds.ts'
import { forgetWithPerson } from '../person-stores.ts'
import { createPictureCache } from '../pictures/picture-cache.ts'
import { type PictureRead, usePicture, type WantedPicture } from '../pictures/use-picture.ts'

/** About 16 MB: all that Home and a full week show. */
const MOST_COVERS = 600

type CoveredPost = { readonly id: string; readonly pageId: string; readonly cover: ThumbnailCover }
type ReadCover = (pageId: string, postId: string, version: number) => Promise<WindowCallAnswer<string>>

export function createCoverKeeper(read: ReadCover, most = MOST_COVERS) {
  const covers = createPictureCache(most)
  // A Version's cover can be chosen anew, so the Version alone does not name the picture.
  const keyOf = ({ pageId, id, cover }: CoveredPost) =>
    `${pageId}/${id}/${[cover.version, cover.source, cover.ms, cover.bytes].join('-')}`
  return {
    keyOf,
    /** The cached cover's address. */
    held: (post: CoveredPost) => covers.cached(keyOf(post)),
    ask: (post: CoveredPost) => covers.ask(keyOf(post), () => read(post.pageId, post.id, post.cover.version)),
    forget: covers.forget,
  }
}

export const postCoverKeeper = createCoverKeeper((...ask) => window.vellora.postSheet.readCover(...ask))
forgetWithPerson(postCoverKeeper.forget)

export function usePostCover({
  id,
  pageId,
  cover,
}: Omit<CoveredPost, 'cover'> & { readonly cover?: ThumbnailCover | null }): PictureRead {
  return usePicture(cover ? wantedCover({ id, pageId, cover }) : undefined)
}

function wantedCover(post: CoveredPost): WantedPicture {
  const { keyOf, held, ask } = postCoverKeeper
  return {
    key: keyOf(post),
    cached: held(post),
    load: () => ask(post),
    subject: post.id,
    namedBy: post.cover,
  }
}
