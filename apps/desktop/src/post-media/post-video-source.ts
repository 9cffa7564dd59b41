import type { PostVideoRequest } from '@vellora/records/window/post-media.ts'
import { type DownloadLink, readDownloadLink } from '../library-cache/download-link.ts'
import { onlineAsker, type SourceDependencies } from '../session/online-asker.ts'

export type PostVideoSource = {
  /** `undefined` when the Version has no video. */
  readonly link: (asked: PostVideoRequest) => Promise<DownloadLink | undefined>
}

export const MEMBERS_SEE_POSTS = 'Only a Member of the Page can see its Posts'

export function onlinePostVideo(deps: SourceDependencies): PostVideoSource {
  const ask = onlineAsker(deps)
  const what = "play the Post's video"
  return {
    async link(asked) {
      const path = `${pageVersionPath(asked)}/video-link`
      return readDownloadLink(await ask({ method: 'GET', path, what, forbidden: MEMBERS_SEE_POSTS }), what)
    },
  }
}

export function pageVersionPath({ pageId, postId, version }: PostVideoRequest): string {
  return `/pages/${pageId}/posts/${postId}/versions/${version}`
}
