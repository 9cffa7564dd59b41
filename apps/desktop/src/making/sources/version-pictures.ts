import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { readPictureList, type VersionPicture } from '@vellora/records/making/picture-list.ts'
import { systemClock } from '../../base/clock.ts'
import { type DownloadLink, noLinkTo, requireLink } from '../../library-cache/download-link.ts'
import { MEMBERS_SEE_POSTS, pageVersionPath } from '../../post-media/post-video-source.ts'
import { onlineAnswered } from '../../session/failure-sentences.ts'
import { onlineAsker, type SourceDependencies } from '../../session/online-asker.ts'
import { askAgain } from '../ask-again.ts'

export type LinkedPicture = VersionPicture & Pick<DownloadLink, 'url'>

/** Reads a Version's pictures as people left them: in their order, without those taken out, with those added. */
export function onlineVersionPictures(dependencies: SourceDependencies) {
  const ask = onlineAsker(dependencies)
  const what = "read the Post's pictures"

  async function read(path: string): Promise<readonly LinkedPicture[]> {
    const { status, body } = await ask({ method: 'GET', path, what, forbidden: MEMBERS_SEE_POSTS })
    if (status === 404) return []
    if (status !== 200) throw onlineAnswered(status, what)
    const list = readPictureList(body)
    const { pictures } = fieldsOf(body)
    if (!list.ok || !Array.isArray(pictures)) throw noLinkTo(what)
    return list.value.map((picture, place) => ({ ...picture, url: requireLink(pictures[place], what).url }))
  }

  return (version: Parameters<typeof pageVersionPath>[0], signal: AbortSignal) =>
    askAgain(() => read(`${pageVersionPath(version)}/pictures`), systemClock.wait, signal)
}
