import { isRecord } from '@vellora/records/core/parsed.ts'
import {
  checkStoredLogo,
  type LogoProblem,
  PAGE_LOGO_MIME,
  pageLogoProblemText,
  readPageLogo,
  readPageLogoProblem,
} from '@vellora/records/people/page-logo.ts'
import { readUserPhoto, userPhotoProblemText } from '@vellora/records/people/user-photo.ts'
import { dataAddress } from '../base/data-address.ts'
import { couldNotReach, onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, PAGE_GONE_REFUSALS } from '../session/online-calls.ts'
import type { OnlineAnswered } from '../session/online-service.ts'

type Png = Uint8Array<ArrayBuffer>

export type PageLogoSource = {
  readonly read: (pageId: string, logoId: string) => Promise<string>
  readonly set: (pageId: string, png: Png) => Promise<string>
  readonly remove: (pageId: string) => Promise<void>
}

export type UserPhotoSource = {
  readonly read: (userId: string, photoId: string) => Promise<string>
  readonly set: (png: Png) => Promise<string>
  readonly remove: () => Promise<void>
}

export function onlinePageLogo(deps: SourceDependencies): PageLogoSource {
  const online = onlineCalls(deps)
  const forbidden = 'Only a Manager of the Page can change its logo'
  return {
    // Without the session's token: an Invitation shows a logo to somebody who is no Member yet.
    async read(pageId, logoId) {
      const what = "read a Page's logo"
      const answer = await deps.service.send('GET', `/page-logos/${pageId}/${logoId}`, { readsFile: true })
      if (answer.kind === 'no_answer') throw couldNotReach(what, answer.reason)
      if (answer.status === 404) throw new LibraryCacheError('That logo is not there any more.', false)
      if (answer.status !== 200) throw onlineAnswered(answer.status, what, answer.status >= 500)
      return storedPicture(answer, "The online service sent something that is not a Page's logo.")
    },
    async set(pageId, bytes) {
      const { body } = await online.send({
        method: 'POST',
        path: `/pages/${pageId}/logo`,
        file: { bytes, type: PAGE_LOGO_MIME.png },
        what: "save the Page's logo",
        forbidden,
        refusals: { ...PAGE_GONE_REFUSALS, ...pictureRefusals(pageLogoProblemText) },
      })
      const logo = isRecord(body) && readPageLogo(body.logo)
      if (logo) return logo
      throw new LibraryCacheError(
        'The online service saved the logo but did not say which it is. Update Vellora; if it is up to date, the online service is at fault.',
        false,
      )
    },
    async remove(pageId) {
      await online.send({
        method: 'DELETE',
        path: `/pages/${pageId}/logo`,
        what: "remove the Page's logo",
        forbidden,
        refusals: PAGE_GONE_REFUSALS,
      })
    },
  }
}

export function onlineUserPhoto(deps: SourceDependencies): UserPhotoSource {
  const online = onlineCalls(deps)
  const forbidden = 'This account cannot change its photo'
  return {
    async read(userId, photoId) {
      const answer = await online.send({
        method: 'GET',
        path: `/user-photos/${userId}/${photoId}`,
        readsFile: true,
        what: "show a person's photo",
        forbidden,
        refusals: { 404: 'That photo is not there any more.' },
      })
      return storedPicture(answer, "The online service sent something that is not a person's photo.")
    },
    async set(bytes) {
      const { body } = await online.send({
        method: 'POST',
        path: '/profile/photo',
        file: { bytes, type: PAGE_LOGO_MIME.png },
        what: 'save your photo',
        forbidden,
        refusals: pictureRefusals(userPhotoProblemText),
      })
      const photo = isRecord(body) && readUserPhoto(body.photo)
      if (photo) return photo
      throw new LibraryCacheError(
        'The online service saved the photo but did not say which it is. Update Vellora; if it is up to date, the online service is at fault.',
        false,
      )
    },
    async remove() {
      await online.send({ method: 'DELETE', path: '/profile/photo', what: 'remove your photo', forbidden })
    },
  }
}

/** Logos and photos are stored under the same rules. */
function storedPicture({ file }: OnlineAnswered, unreadable: string): string {
  if (!file || !checkStoredLogo(file.bytes).ok) throw new LibraryCacheError(unreadable, true)
  return dataAddress(PAGE_LOGO_MIME.png, file.bytes)
}

function pictureRefusals(problemText: (problem: LogoProblem) => string) {
  const sentence = (body: unknown) => {
    const problem = isRecord(body) && body.error === 'invalid' && readPageLogoProblem(body.problem)
    return problem ? problemText(problem) : undefined
  }
  return { 400: sentence, 413: sentence }
}
