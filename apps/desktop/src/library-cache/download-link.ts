import { fieldsOf, isTime } from '@vellora/records/core/parsed.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { OnlineAnswered } from '../session/online-service.ts'

/** A signed address of a file, which works for a while without a sign-in. */
export type DownloadLink = { readonly url: string; readonly expiresAt: string }

/** Reads an answer that carries a link; nothing when the file is gone. `linkTo` says what the link is for. */
export function readDownloadLink(
  { status, body }: OnlineAnswered,
  what: string,
  linkTo = what,
): DownloadLink | undefined {
  if (status === 404) return undefined
  if (status !== 200) throw onlineAnswered(status, what)
  const { url, expiresAt } = fieldsOf(fieldsOf(body).download)
  if (typeof url === 'string' && /^https?:\/\//.test(url) && isTime(expiresAt)) return { url, expiresAt }
  throw new LibraryCacheError(`The online service sent no link to ${linkTo} with.`, true)
}
