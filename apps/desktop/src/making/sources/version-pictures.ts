import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { readPictureList, type VersionPicture } from '@vellora/records/making/picture-list.ts'
import { systemClock } from '../../base/clock.ts'
import { type DownloadLink, noLinkTo, requireLink } from '../../library-cache/download-link.ts'
import { MEMBERS_SEE_POSTS, pageVersionPath } from '../../post-media/post-video-source.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls } from '../../session/online-calls.ts'
import { askAgain } from '../ask-again.ts'

export type LinkedPicture = VersionPicture & Pick<DownloadLink, 'url'>

/** Reads a Version's pictures as people left them: in their order, without those taken out, with those added. */
export function onlineVersionPictures(dependencies: SourceDependencies) {
  const { send } = onlineCalls(dependencies)
  const what = "read the Post's pictures"

  async function read(path: string): Promise<readonly LinkedPicture[]> {
    const call = { method: 'GET', path, what, forbidden: MEMBERS_SEE_POSTS, reads: [404] }
    const { status, body } = await send(call)
    if (status === 404) return []
    const list = readPictureList(body)
    const { pictures } = fieldsOf(body)
    if (!list.ok || !Array.isArray(pictures)) throw noLinkTo(what)
    return list.value.map((picture, place) => ({ ...picture, url: requireLink(pictures[place], what).url }))
  }

  return (version: Parameters<typeof pageVersionPath>[0], signal: AbortSignal) =>
    askAgain(() => read(`${pageVersionPath(version)}/pictures`), systemClock.wait, signal)
}
