import { fieldsOf, isWholeBetween } from '@vellora/records/core/parsed.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { DOWNLOAD_LINK_SECONDS } from '@vellora/records/library/library.ts'
import type { PipelineLink } from '@vellora/records/library/library-use.ts'
import { readLinksToSave } from '@vellora/records/library/pipeline-assets.ts'
import type { Store } from '../../base/database.ts'
import { invalid, notFound } from '../../base/refusal.ts'
import type { Service } from '../../base/service-context.ts'
import {
  ASSET_COUNTS_INDEX,
  ASSET_ENDINGS,
  type AssetRow,
  assetCountsOf,
  assetLine,
  assets,
  assetsOf,
  folderLine,
  folders,
  foldersOf,
  graceEndsAt,
  hasAsset,
  LIBRARY_TABLES,
  libraryRooms,
  linksOf,
  newestAssetsOf,
  passLibraryRooms,
  setLinks,
  usedBytes,
} from '../../domain/library.ts'
import {
  ASSETS_OF_POSTS_INDEX,
  assetsChangedSince,
  LIBRARY_CHANGES,
  libraryAsOf,
} from '../../domain/library-changes.ts'
import { whoOf } from '../../domain/people/people.ts'
import { pipelinesOf } from '../../domain/pipelines.ts'
import { thumbnailOf } from '../../domain/posts/post-thumbnails.ts'
import { posts } from '../../domain/posts/posts.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'
import { pipelineAsked } from '../pipeline/pipeline-asked.ts'

const MOST_NEWEST = 1000

/** A Page's files, and which of them its Pipelines use. */
export const libraryArea: Area = {
  routes: [
    { method: 'GET', path: '/pages/{pageId}/library', access: 'viewer', answer: showLibrary },
    {
      method: 'GET',
      path: '/pages/{pageId}/assets/{assetId}/download-link',
      access: 'editor',
      answer: linkAsset,
    },
    {
      method: 'PUT',
      path: '/pages/{pageId}/pipelines/{pipelineId}/linked-assets',
      access: 'editor',
      answer: saveLinks,
    },
  ],
  migrations: {
    area: 'library',
    scripts: [LIBRARY_TABLES, ASSET_COUNTS_INDEX, ASSETS_OF_POSTS_INDEX, ASSET_ENDINGS],
    atStart: LIBRARY_CHANGES,
  },
  timePasses: passLibraryRooms,
  pageCounts: ({ store }, pageId) => ({ libraryBytes: usedBytes(store, pageId) }),
  pageDeleted({ store, files }, pageId) {
    for (const { fileId } of assetsOf(store, pageId)) if (fileId !== null) files.remove(fileId)
  },
}

/**
 * The whole Library, or with `newest` at most so many Assets. Where there are more, `counts` says how many. With the `asOf`
 * of an earlier answer as `since`, only the Assets that changed; `gone` tells that answer from a whole one.
 */
function showLibrary({ service, page, url }: PageCall): Answer {
  const { store } = service
  const since = assetsChangedSince(service, page.id, url.searchParams.get('since') ?? '')
  const newest = url.searchParams.get('newest')
  if (newest !== null && !isWholeBetween(Number(newest), 1, MOST_NEWEST)) {
    invalid([{ field: 'newest', rule: 'invalid' }])
  }
  const { maxBytes = null, overSince = null } = store.find(libraryRooms, { pageId: page.id }) ?? {}
  const listed =
    since?.changed ??
    (newest === null ? assetsOf(store, page.id) : newestAssetsOf(store, page.id, Number(newest)))
  const counts = assetCountsOf(store, page.id)
  const isWhole = since !== undefined || sumOf(counts.map(({ count }) => count)) <= listed.length
  const pipelines = pipelinesOf(store, page.id).map(({ id, name }) => ({
    id,
    name,
    linked: linksOf(store, id).filter(linkable(store, page.id)),
  }))
  const adders = new Set(listed.map(({ addedBy }) => addedBy))
  const usernames = new Map(Array.from(adders, id => [id, whoOf(store, id)?.username]))
  return ok({
    asOf: libraryAsOf(service),
    ...(since && { gone: since.gone }),
    folders: foldersOf(store, page.id).map(folderLine),
    assets: listed.map(asset => shownAsset(service, asset, usernames.get(asset.addedBy))),
    pipelines,
    ...(!isWhole && {
      counts: counts.map(({ folderId, type, count }) => ({ folderId, type, count })),
    }),
    usedBytes: sumOf(counts.map(({ bytes }) => bytes)),
    maxBytes,
    ...(overSince !== null && { graceEnds: graceEndsAt(overSince), timeZone: page.timeZone }),
  })
}

function shownAsset({ store }: Service, asset: AssetRow, addedBy = '') {
  const { description, filedByAgent, savedFromPost, addedAt } = asset
  const post = savedFromPost === null ? undefined : store.find(posts, { id: savedFromPost })
  const cover = post && thumbnailOf(store, post).cover
  return {
    ...assetLine(asset),
    description,
    filedByAgent,
    addedBy,
    savedFromPost,
    ...(cover && { postCover: cover }),
    addedAt,
  }
}

function linkAsset({ service, page, person, path }: PageCall): Answer {
  const holder = { pageId: page.id, personId: person.id }
  const { fileId } = service.store.find(assets, { id: path('assetId'), pageId: page.id }) ?? notFound()
  return ok({ download: service.files.link(fileId ?? notFound(), DOWNLOAD_LINK_SECONDS * 1000, holder) })
}

function saveLinks(call: PageCall): Answer {
  const { page, body } = call
  const { store, live } = call.service
  const pipeline = pipelineAsked(call)
  const linked = readLinksToSave(fieldsOf(body).linked)
  if (!linked?.every(linkable(store, page.id))) invalid([{ field: 'linked', rule: 'invalid' }])
  store.transaction(() => setLinks(store, pipeline.id, linked))
  live.changed(page.id, 'library')
  live.changed(page.id, 'pipelines')
  return ok()
}

/** Whether a link leads to something that is there. The Brand folder takes none: every Pipeline has it already. */
function linkable(store: Store, pageId: string): (link: PipelineLink) => boolean {
  return link =>
    'folderId' in link
      ? store.count(folders, { id: link.folderId, pageId, isBrand: false }) > 0
      : hasAsset(store, pageId, 'assetId' in link ? link.assetId : link.leftOutAssetId)
}
