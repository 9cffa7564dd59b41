import { fieldsOf, isTime } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { OnlineAnswered } from '../session/online-service.ts'

/** A signed address of a file, which works for a while without a sign-in. */
export type DownloadLink = { readonly url: string; readonly expiresAt: string }

/** Reads an answer that carries a link; `undefined` when the file is gone. `linkTo` says what the link is for. */
export function readDownloadLink(
  { status, body }: OnlineAnswered,
  what: Wording,
  linkTo = what,
): DownloadLink | undefined {
  if (status === 404) return undefined
  if (status !== 200) throw onlineAnswered(status, what)
  return requireLink(fieldsOf(body).download, linkTo)
}

export function requireLink(value: unknown, linkTo: Wording): DownloadLink {
  const { url, expiresAt } = fieldsOf(value)
  const isAddress = typeof url === 'string' && /^https?:\/\//.test(url) && URL.canParse(url)
  if (isAddress && isTime(expiresAt)) return { url, expiresAt }
  throw noLinkTo(linkTo)
}

export function noLinkTo(linkTo: Wording): LibraryCacheError {
  return new LibraryCacheError(
    sentence('The online service sent no link to {what} with.', { what: asSentence(linkTo) }),
    true,
  )
}
