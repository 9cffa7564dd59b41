/*
 * Asks the online service for a link to a Version's video, and builds the Version's address that
 * the Post's pictures use too. Nothing is kept here: each call to `link` asks anew.
 */
import type { PostVideoRequest } from '@vellora/records/window/post-media.ts'
import { type DownloadLink, readDownloadLink } from '../library-cache/download-link.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls } from '../session/online-calls.ts'

export type PostVideoSource = {
  /** `undefined` when the Version has no video. */
  readonly link: (asked: PostVideoRequest) => Promise<DownloadLink | undefined>
}

export const MEMBERS_SEE_POSTS = 'Only a Member of the Page can see its Posts'

export function onlinePostVideo(deps: SourceDependencies): PostVideoSource {
  const { send } = onlineCalls(deps)
  const what = "play the Post's video"
  return {
    async link(asked) {
      const path = `${pageVersionPath(asked)}/video-link`
      // `reads: [404]` lets a 404 through as an answer, so a Version without a video can give
      // `undefined` and not a failure.
      const call = { method: 'GET', path, what, forbidden: MEMBERS_SEE_POSTS, reads: [404] }
      return readDownloadLink(await send(call), what)
    },
  }
}

export function pageVersionPath({ pageId, postId, version }: PostVideoRequest): string {
  return `/pages/${pageId}/posts/${postId}/versions/${version}`
}
