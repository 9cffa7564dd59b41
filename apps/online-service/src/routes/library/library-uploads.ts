import { textStart } from '@vellora/records/core/cut-text.ts'
import { fieldsOf, isOneOf, isWholePositive, typedText } from '@vellora/records/core/parsed.ts'
import { fittingAssetName } from '@vellora/records/library/asset-file-types.ts'
import { checkUndoFiling } from '@vellora/records/library/filing-outcome.ts'
import {
  ASSET_DESCRIPTION_MAX,
  ASSET_MAX_BYTES,
  ASSET_TYPES,
  type AssetType,
  LIBRARY_UPLOAD_LINK_SECONDS,
} from '@vellora/records/library/library.ts'
import { checkAssetRename } from '@vellora/records/library/library-edit.ts'
import { folderPath } from '@vellora/records/library/library-tree.ts'
import { invalid, notFound, refuse, valid } from '../../base/refusal.ts'
import {
  type AssetRow,
  addAsset,
  assets,
  assetUploadName,
  dropAsset,
  dropStaleReservations,
  folderLine,
  folders,
  foldersOf,
} from '../../domain/library.ts'
import { posts } from '../../domain/posts/posts.ts'
import { type Answer, created, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'
import { assetAsked, folderNamed, requireRoom } from './library-asked.ts'

const ASSET = '/pages/{pageId}/assets/{assetId}'

/** A file becomes an Asset in three steps: it is reserved, its parts go to the storage, and it is finished. */
export const libraryUploadsArea: Area = {
  routes: [
    { method: 'POST', path: '/pages/{pageId}/assets', access: 'editor', answer: reserve },
    { method: 'POST', path: `${ASSET}/upload-links`, access: 'editor', answer: linkAgain },
    { method: 'POST', path: `${ASSET}/finish`, access: 'editor', answer: finish },
    { method: 'POST', path: '/pages/{pageId}/library/undo-filing', access: 'editor', answer: undoFiling },
  ],
  timePasses: dropStaleReservations,
}

function reserve(call: PageCall): Answer {
  const { service, page, person } = call
  const { type, size, savedFromPost } = fieldsOf(call.body)
  if (!isOneOf(ASSET_TYPES, type)) invalid([{ field: 'type', rule: 'invalid' }])
  const place = placeAsked(call, type)
  if (!isWholePositive(size)) invalid([{ field: 'size', rule: 'invalid' }])
  if (size > ASSET_MAX_BYTES) refuse(413, 'too_large')
  requireRoom(service.store, page.id, size)
  const post = service.store.find(posts, { id: typedText(savedFromPost), pageId: page.id })
  const file = { pageId: page.id, type, size, addedBy: person.id, savedFromPost: post?.id ?? null }
  return service.store.transaction(() => {
    const asset = addAsset(service, { ...file, ...place })
    return created({ assetId: asset.id, upload: linksOf(call, asset) })
  })
}

/** An upload that is picked up again says where its Asset goes now. */
function linkAgain(call: PageCall): Answer {
  const { service, body } = call
  const asset = assetAsked(call, 'any')
  if (asset.fileId !== null) notFound()
  const place = fieldsOf(body).folderId === undefined ? undefined : placeAsked(call, asset.type)
  if (place) service.store.change(assets, { id: asset.id }, place)
  const { folderId, name } = place ?? asset
  return ok({ upload: linksOf(call, asset), filedIn: { folderId, name } })
}

function finish(call: PageCall): Answer {
  const { store, uploads, live, now } = call.service
  const asset = assetAsked(call, 'any')
  if (asset.fileId !== null) return ok()
  store.transaction(() => {
    const upload = assetUploadName(asset.id)
    const finished = uploads.finish(upload, fieldsOf(call.body).parts, 'application/octet-stream')
    if (!finished.ok && finished.error === 'no_upload') refuse(422, 'no_upload')
    if (!finished.ok) refuse(409, 'parts_missing')
    store.change(
      assets,
      { id: asset.id },
      { fileId: finished.file.id, addedAt: new Date(now()).toISOString() },
    )
    uploads.drop(upload)
  })
  live.changed(asset.pageId, 'library')
  return ok()
}

/** What is gone already is passed over, and a Folder that holds something else stays. */
function undoFiling({ service, page, body }: PageCall): Answer {
  const { store, live } = service
  const { assetIds, folderIds } = valid(checkUndoFiling(body))
  const tree = foldersOf(store, page.id).map(folderLine)
  const depthOf = (id: string) => folderPath(tree, id).length
  store.transaction(() => {
    for (const asset of assetIds.flatMap(id => store.find(assets, { id, pageId: page.id }) ?? [])) {
      dropAsset(service, asset)
    }
    for (const id of folderIds.toSorted((one, other) => depthOf(other) - depthOf(one))) {
      const isEmpty = store.count(assets, { folderId: id }) + store.count(folders, { parentId: id }) === 0
      if (isEmpty) store.remove(folders, { id, pageId: page.id, isBrand: false })
    }
  })
  live.changed(page.id, 'library')
  return ok()
}

function placeAsked({ service, page, body }: PageCall, type: AssetType) {
  const { folderId, description, filedByAgent } = fieldsOf(body)
  return {
    folderId: folderNamed(service.store, page.id, folderId).id,
    name: fittingAssetName(valid(checkAssetRename(body)).name, type),
    description: textStart(typedText(description), ASSET_DESCRIPTION_MAX),
    filedByAgent: filedByAgent === true,
  }
}

function linksOf({ service, page, person }: PageCall, { id, size }: AssetRow) {
  const holder = { pageId: page.id, personId: person.id }
  const lastsMs = LIBRARY_UPLOAD_LINK_SECONDS * 1000
  return service.uploads.links(assetUploadName(id), size, holder, { lastsMs })
}
