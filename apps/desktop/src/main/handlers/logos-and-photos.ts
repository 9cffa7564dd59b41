import { isRecordId } from '@vellora/records/core/record-id.ts'
import { checkStoredLogo, type LogoProblem, pageLogoProblemText } from '@vellora/records/people/page-logo.ts'
import { userPhotoProblemText } from '@vellora/records/people/user-photo.ts'
import type { PageLogoSource, UserPhotoSource } from '../../page-settings/stored-pictures-source.ts'
import { PAGE_LOGO_CHANNELS } from '../../page-settings/window-calls.ts'
import { USER_PHOTO_CHANNELS } from '../../settings/window-calls.ts'
import { argument, checked, NOT_A_PAGE, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

type UserPhotoDeps = {
  readonly source: UserPhotoSource | undefined
  /** Called after the photo was stored or removed; its failure is ignored. */
  readonly onChanged: () => unknown
}

const logoIdOf = argument(isRecordId, NOT_A_PAGE)
const personIdOf = argument(isRecordId, "That is not a person of Vellora's.")

export function servePageLogo(link: WindowLink, source: PageLogoSource | undefined): void {
  link.handleWindowCalls(pageLogoHandlers(source))
}

export function serveUserPhoto(link: WindowLink, deps: UserPhotoDeps): void {
  link.handleWindowCalls(userPhotoHandlers(deps))
}

export function pageLogoHandlers(source: PageLogoSource | undefined): WindowHandlers {
  return handlersOf(
    PAGE_LOGO_CHANNELS,
    passingOnTo(source)({
      read: ["read the Page's logo", pageIdOf, logoIdOf],
      set: ["save the Page's logo", pageIdOf, png => pngOf(png, pageLogoProblemText)],
      remove: ["remove the Page's logo", pageIdOf],
    }),
  )
}

export function userPhotoHandlers({ source, onChanged }: UserPhotoDeps): WindowHandlers {
  const online = answeringFrom(source)
  const changed = <Value>(value: Value) => {
    Promise.resolve()
      .then(onChanged)
      .catch(() => {})
    return value
  }
  return handlersOf(USER_PHOTO_CHANNELS, {
    ...passingOnTo(source)({ read: ["show a person's photo", personIdOf, personIdOf] }),
    set: online('save your photo', (photos, png) =>
      photos.set(pngOf(png, userPhotoProblemText)).then(changed),
    ),
    remove: online('remove your photo', photos => photos.remove().then(() => changed(null))),
  })
}

/** Anything that is not bytes counts as an empty file. */
function pngOf(value: unknown, problemText: (problem: LogoProblem) => string): Uint8Array<ArrayBuffer> {
  const given = value instanceof ArrayBuffer ? new Uint8Array(value) : value
  const bytes = given instanceof Uint8Array ? new Uint8Array(given) : new Uint8Array()
  checked(checkStoredLogo(bytes), problemText)
  return bytes
}
