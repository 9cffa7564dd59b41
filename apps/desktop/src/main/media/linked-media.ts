import { PICTURE_CONTENT_TYPE } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { LIBRARY_MEDIA_TYPES, libraryMediaAsked } from '@vellora/records/window/library-media.ts'
import { postPictureAsked, postVideoAsked } from '@vellora/records/window/post-media.ts'
import type { DownloadLink } from '../../library-cache/download-link.ts'
import type { AssetLinkSource } from '../../library-cache/library-source.ts'
import { createLinkCache } from '../../library-cache/link-cache.ts'
import type { PostPicturesSource } from '../../post-media/post-pictures-source.ts'
import type { PostVideoSource } from '../../post-media/post-video-source.ts'
import { bareStatus, type MediaHandler, NO_SNIFF } from './media-scheme.ts'

/** One host's files in the online service's storage. */
export type LinkedMedia<Asked> = {
  readonly read: (address: string) => Asked | undefined
  readonly key: (asked: Asked) => string
  readonly link: (asked: Asked) => Promise<DownloadLink | undefined>
  /** For a source that caches links itself: the storage refused the one that it returned. */
  readonly onStale?: (asked: Asked) => void
  readonly type: (asked: Asked) => string
  readonly headers?: Readonly<Record<string, string>>
}

export type LinkedMediaDeps = { readonly fetch: typeof fetch; readonly now?: () => number }

const COPIED_HEADERS = ['Content-Length', 'Content-Range', 'Accept-Ranges']

export function libraryMediaHandler(source: AssetLinkSource, deps: LinkedMediaDeps): MediaHandler {
  return linkedMediaHandler(
    {
      read: libraryMediaAsked,
      key: ({ pageId, assetId }) => `${pageId}/${assetId}`,
      link: ({ pageId, assetId }) => source.link(pageId, assetId),
      type: ({ kind }) => LIBRARY_MEDIA_TYPES[kind].mime,
      headers: { 'Access-Control-Allow-Origin': '*' },
    },
    deps,
  )
}

export function postVideoHandler(source: PostVideoSource, deps: LinkedMediaDeps): MediaHandler {
  return linkedMediaHandler(
    {
      read: postVideoAsked,
      key: ({ pageId, postId, version }) => `${pageId}/${postId}/${version}`,
      link: source.link,
      type: () => 'video/mp4',
    },
    deps,
  )
}

export function postPictureHandler(source: PostPicturesSource, deps: LinkedMediaDeps): MediaHandler {
  return linkedMediaHandler(
    {
      read: postPictureAsked,
      key: ({ pageId, postId, version, number }) => `${pageId}/${postId}/${version}/${number}`,
      link: source.link,
      onStale: source.forget,
      type: () => PICTURE_CONTENT_TYPE,
    },
    deps,
  )
}

/** Fetches a file by its signed link and streams it on, under the type that its address names. */
export function linkedMediaHandler<Asked>(
  media: LinkedMedia<Asked>,
  { fetch, now }: LinkedMediaDeps,
): MediaHandler {
  const links = createLinkCache<DownloadLink>(({ expiresAt }) => Date.parse(expiresAt), now)

  async function fetchStored(asked: Asked, request: Request, mayRenew: boolean): Promise<Response> {
    const key = media.key(asked)
    const pending = links.get(key, () => media.link(asked))
    const link = await pending
    if (!link) return bareStatus(404)
    const range = request.headers.get('range')
    const stored = await fetch(link.url, { headers: range === null ? {} : { range }, signal: request.signal })
    if (stored.status !== 403 || !mayRenew) return stored
    discard(stored)
    links.forget(key, pending)
    media.onStale?.(asked)
    return fetchStored(asked, request, false)
  }

  return async request => {
    const asked = media.read(request.url)
    if (asked === undefined) return bareStatus(404)
    const stored = await fetchStored(asked, request, true).catch(() => bareStatus(502))
    const { status } = stored
    const hasBody = request.method !== 'HEAD' && (status === 200 || status === 206)
    if (!hasBody) discard(stored)
    if (![200, 206, 416].includes(status)) return bareStatus(status === 404 ? 404 : 502)
    const headers = new Headers({ ...media.headers, 'Content-Type': media.type(asked), ...NO_SNIFF })
    for (const name of COPIED_HEADERS) {
      const value = stored.headers.get(name)
      if (value !== null) headers.set(name, value)
    }
    // Cancelling this body cancels the storage's, which ends the fetch.
    return new Response(hasBody ? stored.body : null, { status, headers })
  }
}

function discard({ body }: Response): void {
  body?.cancel().catch(() => {})
}
