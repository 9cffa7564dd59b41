import { fieldsOf, isNumber, isRecord, isString } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { wordingOf } from '../base/worded-error.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { secureAddress } from '../session/secure-address.ts'

/** One part of a file, and the signed address that takes its bytes. */
export type PartLink = { readonly partNumber: number; readonly size: number; readonly url: string }

/** The storage's receipt for a part. */
export type PartReceipt = { readonly partNumber: number; readonly etag: string }

/** Where the parts of one file go, and where the storage lists those that it has. */
export type UploadLinks = { readonly parts: readonly PartLink[]; readonly listUrl: string }

/** The one origin from which plain http links are taken, if any. */
export type AllowedLoopback = string | false

const ONLINE_SERVICE = { name: asSentence('The online service') }

/**
 * Checks that the links that came for a file add up to its size. `name` is the file as sentences name it: "the
 * video".
 */
export function readPartLinks(
  given: unknown,
  size: number,
  name: Wording,
  allowLoopback: AllowedLoopback,
): UploadLinks {
  if (!isRecord(given) || !Array.isArray(given.parts) || typeof given.listUrl !== 'string') {
    throw uselessAnswer(sentence('no links to send {file} with', { file: asSentence(name) }))
  }
  const { listUrl } = given
  const parts = readParts(given.parts, size, name, uselessAnswer)
  for (const url of [...parts.map(part => part.url), listUrl]) {
    safeLink(url, sentence('link to send {file} with', { file: asSentence(name) }), allowLoopback)
  }
  return { parts, listUrl }
}

/** The address of a link to a storage; fails for one that is not safe to use. `link` names it. */
export function safeLink(url: string, link: Wording, allowLoopback: AllowedLoopback): URL {
  try {
    return secureAddress(ONLINE_SERVICE, link, url, allowLoopback)
  } catch (error) {
    throw new LibraryCacheError(wordingOf(error), false, { cause: error })
  }
}

/** The failure of an answer that cannot be used; `what` is what came instead. */
export function uselessAnswer(what: Wording): LibraryCacheError {
  return new LibraryCacheError(
    sentence('The online service sent {sent}, which Vellora cannot use to send the Post.', {
      sent: asSentence(what),
    }),
    true,
  )
}

/** Checks that a list of parts adds up to the file's size. `useless` words the failure from what came instead. */
export function readParts(
  given: readonly unknown[],
  size: number,
  name: Wording,
  useless: (what: Wording) => Error,
): readonly PartLink[] {
  const parts = Array.from(given, value => {
    const { partNumber, size, url } = fieldsOf(value)
    if (isNumber(partNumber) && isNumber(size) && isString(url)) return { partNumber, size, url }
    throw useless("a link that is not a part's")
  })
  const isInOrder = parts.every(({ partNumber }, place) => partNumber === place + 1)
  const sum = parts.reduce((bytes, part) => bytes + part.size, 0)
  if (parts.length > 0 && isInOrder && sum === size && parts.every(part => isPartSize(part.size)))
    return parts
  throw useless(sentence('links that do not add up to {file}', { file: asSentence(name) }))
}

/** Sizes below nothing could add up too, and would be read from the wrong place. */
function isPartSize(size: number): boolean {
  return Number.isSafeInteger(size) && size > 0
}
