import { pictureKeyOfLinkPath, readPictureKey } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { PostPictureRequest, PostVideoRequest } from '@vellora/records/window/post-media.ts'
import { type DownloadLink, noLinkTo, requireLink } from '../library-cache/download-link.ts'
import { createLinkCache } from '../library-cache/link-cache.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls } from '../session/online-calls.ts'
import type { OnlineAnswered } from '../session/online-service.ts'
import { MEMBERS_SEE_POSTS, pageVersionPath } from './post-video-source.ts'

export type PostPicturesSource = {
  /** `undefined` when the Version has no picture of that number. */
  readonly link: (asked: PostPictureRequest) => Promise<DownloadLink | undefined>
  /** The numbers of a Version's pictures in their order, read afresh. */
  readonly numbers: (asked: PostVideoRequest) => Promise<readonly number[]>
  /** Drops a Version's links, for a caller whose link the storage refused. */
  readonly forget: (asked: PostVideoRequest) => void
}

/** By picture number. */
type PictureLinks = ReadonlyMap<number, DownloadLink>

const WHAT = "draw the Post's pictures"

/** A Version's pictures are shown together, so one read serves them all. */
export function onlinePostPictures(deps: SourceDependencies, now = Date.now): PostPicturesSource {
  const { send } = onlineCalls(deps)
  const cache = createLinkCache(earliestExpiry, now)

  function linksAt(versionPath: string) {
    const path = `${versionPath}/pictures`
    return cache.get(versionPath, () =>
      send({ method: 'GET', path, what: WHAT, forbidden: MEMBERS_SEE_POSTS, reads: [404] }).then(readLinks),
    )
  }

  return {
    async link(asked) {
      const versionPath = pageVersionPath(asked)
      const pending = linksAt(versionPath)
      const links = await pending
      if (!links || links.has(asked.number)) return links?.get(asked.number)
      // The picture may have been added since the read.
      cache.forget(versionPath, pending)
      return (await linksAt(versionPath))?.get(asked.number)
    },
    async numbers(asked) {
      cache.forget(pageVersionPath(asked))
      return [...((await linksAt(pageVersionPath(asked)))?.keys() ?? [])]
    },
    forget: asked => cache.forget(pageVersionPath(asked)),
  }
}

function readLinks({ status, body }: OnlineAnswered): PictureLinks | undefined {
  if (status === 404) return undefined
  const { pictures } = fieldsOf(body)
  if (!Array.isArray(pictures)) throw noLinkTo(WHAT)
  const links = new Map<number, DownloadLink>()
  for (const link of pictures.map(picture => requireLink(picture, WHAT))) {
    const named = readPictureKey(pictureKeyOfLinkPath(new URL(link.url).pathname) ?? '')
    if (named) links.set(named.number, link)
  }
  return links
}

/** An empty list has expired already. */
function earliestExpiry(links: PictureLinks): number {
  const times = Array.from(links.values(), ({ expiresAt }) => Date.parse(expiresAt))
  return times.length === 0 ? 0 : Math.min(...times)
}
