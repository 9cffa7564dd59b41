import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { DOWNLOAD_LINK_SECONDS } from '@vellora/records/library/library.ts'
import type { PipelineLink } from '@vellora/records/library/library-use.ts'
import { readLinksToSave } from '@vellora/records/library/pipeline-assets.ts'
import { type Answer, ok } from '../../frame/answer.ts'
import { invalid, notFound } from '../../frame/refusal.ts'
import type { PageCall } from '../../frame/route.ts'
import type { Area, Service } from '../../frame/service-context.ts'
import type { Store } from '../../store/database.ts'
import {
  type AssetRow,
  assetLine,
  assets,
  assetsOf,
  folderLine,
  foldersOf,
  graceEndsAt,
  keepLinks,
  LIBRARY_TABLES,
  libraryContents,
  libraryRooms,
  linksOf,
  passLibraryRooms,
  usedBytes,
} from '../../store/library.ts'
import { whoOf } from '../../store/people/people.ts'
import { pipelinesOf } from '../../store/pipelines.ts'
import { thumbnailOf } from '../../store/posts/post-thumbnails.ts'
import { posts } from '../../store/posts/posts.ts'
import { pipelineAsked } from '../pipeline/pipeline-asked.ts'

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
  migrations: { area: 'library', scripts: [LIBRARY_TABLES] },
  timePasses: passLibraryRooms,
  pageCounts: ({ store }, pageId) => ({ libraryBytes: usedBytes(store, pageId) }),
  pageDeleted({ store, files }, pageId) {
    for (const { fileId } of assetsOf(store, pageId)) if (fileId !== null) files.remove(fileId)
  },
}

function showLibrary({ service, page }: PageCall): Answer {
  const { store } = service
  const { maxBytes = null, overSince = null } = store.find(libraryRooms, { pageId: page.id }) ?? {}
  const isThere = linkable(store, page.id)
  const pipelines = pipelinesOf(store, page.id).map(({ id, name }) => ({
    id,
    name,
    linked: linksOf(store, id).filter(isThere),
  }))
  const held = assetsOf(store, page.id)
  const adders = new Set(held.map(({ addedBy }) => addedBy))
  const usernames = new Map(Array.from(adders, id => [id, whoOf(store, id)?.username]))
  return ok({
    folders: foldersOf(store, page.id).map(folderLine),
    assets: held.map(asset => shownAsset(service, asset, usernames.get(asset.addedBy))),
    pipelines,
    usedBytes: held.reduce((sum, { size }) => sum + size, 0),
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

function linkAsset({ service, page, path }: PageCall): Answer {
  const { fileId } = service.store.find(assets, { id: path('assetId'), pageId: page.id }) ?? notFound()
  return ok({ download: service.files.link(fileId ?? notFound(), DOWNLOAD_LINK_SECONDS * 1000) })
}

function saveLinks(call: PageCall): Answer {
  const { page, body } = call
  const { store, live } = call.service
  const pipeline = pipelineAsked(call)
  const linked = readLinksToSave(fieldsOf(body).linked)
  if (!linked?.every(linkable(store, page.id))) invalid([{ field: 'linked', rule: 'invalid' }])
  store.transaction(() => keepLinks(store, pipeline.id, linked))
  live.changed(page.id, 'library')
  live.changed(page.id, 'pipelines')
  return ok()
}

/** Whether a link leads to something that is there. The Brand folder takes none: every Pipeline has it already. */
function linkable(store: Store, pageId: string): (link: PipelineLink) => boolean {
  const contents = libraryContents(store, pageId)
  const folderIds = new Set(contents.folders.flatMap(({ id, isBrand }) => (isBrand ? [] : [id])))
  const assetIds = new Set(contents.assets.map(({ id }) => id))
  return link => {
    if ('folderId' in link) return folderIds.has(link.folderId)
    return assetIds.has('assetId' in link ? link.assetId : link.leftOutAssetId)
  }
}
