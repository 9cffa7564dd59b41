import { fieldsOf, type ReadResult } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { type LibraryContents, readLibraryContents } from '@vellora/records/library/library-cache.ts'
import { type LibraryView, readLibraryView } from '@vellora/records/library/library-view.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls } from '../session/online-calls.ts'
import type { OnlineAnswered } from '../session/online-service.ts'
import { type DownloadLink, noLinkTo, readDownloadLink } from './download-link.ts'

export type LibraryGet = {
  readonly path: string
  /** The action in words, as it follows "could not". */
  readonly what: string
  /** What a 404 is thrown as. */
  readonly gone: LibraryCacheError
  /** How the sentence for a 403 begins; making Posts is what is refused unless it is given. */
  readonly forbidden?: string
}

/** Reads from a Page's Library; every answer but a 200 is thrown in words for a person. */
export type LibraryGetter = (asked: LibraryGet) => Promise<OnlineAnswered>

export type LibraryViewSource = {
  /** With `newest`, only so many Assets; with an earlier answer's `asOf` as `since`, those that have changed. */
  readonly view: (pageId: string, newest?: number, since?: string) => Promise<LibraryView>
}

export type AssetLinkSource = {
  /** A fresh address of an Asset's bytes; `undefined` when the Asset is gone. */
  readonly link: (pageId: string, assetId: string) => Promise<DownloadLink | undefined>
}

/** What the copies on this Computer are made from. */
export type LibrarySource = {
  readonly contents: (pageId: string) => Promise<LibraryContents>
  /** The address is not validated. */
  readonly downloadLink: (pageId: string, assetId: string) => Promise<string>
}

const EDITORS_USE = 'Only an Editor or a Manager of the Page can use its Library to make Posts'
const MEMBERS_SEE = 'Only a Member of the Page can see its Library'
const FETCH_ASSET = 'fetch the Asset'

export function libraryGetter(dependencies: SourceDependencies): LibraryGetter {
  const { send } = onlineCalls(dependencies)
  return ({ gone, ...asked }) =>
    send({ method: 'GET', forbidden: EDITORS_USE, refusals: { 404: () => gone }, ...asked })
}

/** All that the Library screen shows, for whoever may see the Page. */
export function onlineLibraryView(dependencies: SourceDependencies): LibraryViewSource {
  const get = libraryGetter(dependencies)
  return {
    async view(pageId, newest, since) {
      const whole = libraryOf(pageId)
      const part = new URLSearchParams({
        ...(newest !== undefined && { newest: String(newest) }),
        ...(since !== undefined && { since }),
      })
      const path = part.size > 0 ? `${whole.path}?${part}` : whole.path
      const { body } = await get({ ...whole, path, forbidden: MEMBERS_SEE })
      return readLibrary(body, readLibraryView(body, pageId))
    },
  }
}

export function onlineAssetLink(dependencies: SourceDependencies): AssetLinkSource {
  const { send } = onlineCalls(dependencies)
  return {
    async link(pageId, assetId) {
      const call = {
        method: 'GET',
        path: linkPath(pageId, assetId),
        what: 'draw a picture of an Asset of the Library',
        forbidden: EDITORS_USE,
        reads: [404],
      }
      return readDownloadLink(await send(call), call.what, FETCH_ASSET)
    },
  }
}

export function onlineLibrarySource(dependencies: SourceDependencies): LibrarySource {
  const get = libraryGetter(dependencies)
  return {
    async contents(pageId) {
      const { body } = await get(libraryOf(pageId))
      return readLibrary(body, readLibraryContents(body, pageId))
    },

    async downloadLink(pageId, assetId) {
      const { body } = await get({
        path: linkPath(pageId, assetId),
        what: 'fetch an Asset of the Library',
        gone: new LibraryCacheError(
          'An Asset of the Library was deleted while Vellora was fetching it.',
          true,
        ),
      })
      const { url } = fieldsOf(fieldsOf(body).download)
      if (typeof url === 'string') return url
      throw noLinkTo(FETCH_ASSET)
    },
  }
}

function libraryOf(pageId: string): LibraryGet {
  return {
    path: `/pages/${pageId}/library`,
    what: "read the Page's Library",
    gone: new LibraryCacheError('The Page is not there any more.', false),
  }
}

function linkPath(pageId: string, assetId: string): string {
  return `/pages/${pageId}/assets/${assetId}/download-link`
}

function readLibrary<Value>(body: unknown, read: ReadResult<Value>): Value {
  if (read.ok) return read.value
  const { folders, assets } = fieldsOf(body)
  const [problem = ''] = read.problems
  throw Array.isArray(folders) && Array.isArray(assets)
    ? new LibraryCacheError(
        sentence(
          "The Page's Library holds something this version of Vellora cannot read ({problem}). Update Vellora; if it is up to date, the online service is at fault.",
          { problem: asSentence(problem) },
        ),
        false,
      )
    : new LibraryCacheError(
        sentence("The online service sent something that is not the Page's Library: {problem}", {
          problem: asSentence(problem),
        }),
        true,
      )
}
