import { fieldsOf, isTextList, typedText } from '@vellora/records/core/parsed.ts'
import { fittingAssetName } from '@vellora/records/library/asset-file-types.ts'
import { checkNewFolder } from '@vellora/records/library/library.ts'
import { checkAssetRename } from '@vellora/records/library/library-edit.ts'
import {
  checkFolderPlace,
  folderAndInside,
  folderNamedIn,
  folderTreeRows,
} from '@vellora/records/library/library-tree.ts'
import type { Store } from '../../base/database.ts'
import { invalid, notFound, refuse, valid } from '../../base/refusal.ts'
import {
  type AssetRow,
  addAsset,
  addFolder,
  assets,
  dropAsset,
  type FolderRow,
  folderLine,
  folders,
  foldersOf,
} from '../../domain/library.ts'
import { pageFor } from '../../http/admission.ts'
import { type Answer, created, done, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'
import { assetAsked, folderNamed, requireRoom } from './library-asked.ts'

const ASSET = '/pages/{pageId}/assets/{assetId}'
const FOLDER = '/pages/{pageId}/folders/{folderId}'

/** Moving, renaming, copying and deleting Assets and Folders. */
export const libraryChangesArea: Area = {
  routes: [
    { method: 'POST', path: `${ASSET}/move`, access: 'editor', answer: announced(moveAsset) },
    { method: 'POST', path: `${ASSET}/rename`, access: 'editor', answer: announced(renameAsset) },
    { method: 'POST', path: `${ASSET}/copy`, access: 'editor', answer: copyAsset },
    { method: 'DELETE', path: ASSET, access: 'editor', answer: announced(deleteAsset) },
    { method: 'POST', path: '/pages/{pageId}/folders', access: 'editor', answer: announced(makeFolder) },
    { method: 'POST', path: `${FOLDER}/move`, access: 'editor', answer: announced(moveFolder) },
    { method: 'POST', path: `${FOLDER}/rename`, access: 'editor', answer: announced(renameFolder) },
    { method: 'DELETE', path: FOLDER, access: 'editor', answer: announced(deleteFolder) },
  ],
}

/** Runs a change of the Page's Library as one transaction, and notifies the Page's listeners. */
function announced(change: (call: PageCall) => Answer) {
  return (call: PageCall): Answer => {
    const answer = call.service.store.transaction(() => change(call))
    call.service.live.changed(call.page.id, 'library')
    return answer
  }
}

function moveAsset(call: PageCall): Answer {
  const { store } = call.service
  const { id, pageId } = assetAsked(call)
  store.change(assets, { id }, { folderId: folderNamed(store, pageId, fieldsOf(call.body).folderId).id })
  return ok()
}

function renameAsset(call: PageCall): Answer {
  const asset = assetAsked(call)
  call.service.store.change(assets, { id: asset.id }, { name: newName(call, asset) })
  return ok()
}

function newName({ body }: PageCall, { name, type }: AssetRow): string {
  return fittingAssetName(valid(checkAssetRename(body)).name, type, name)
}

function deleteAsset(call: PageCall): Answer {
  dropAsset(call.service, assetAsked(call, 'any'))
  return done()
}

function copyAsset(call: PageCall): Answer {
  const { service, person, body } = call
  const { store, files, live } = service
  const asset = assetAsked(call)
  const { toPageId, folderId, name } = fieldsOf(body)
  const { page: target } = pageFor(call, typedText(toPageId), 'editor')
  const isSamePage = target.id === asset.pageId
  if (isSamePage && folderId === undefined) invalid([{ field: 'toPageId', rule: 'same_page' }])
  const named = name === undefined ? asset.name : newName(call, asset)
  requireRoom(store, target.id, asset.size)
  const answer = store.transaction(() => {
    const folder =
      folderId === undefined
        ? folderLike(store, folderNamed(store, asset.pageId, asset.folderId), target.id)
        : folderNamed(store, target.id, folderId)
    const { id } = addAsset(service, {
      pageId: target.id,
      folderId: folder.id,
      name: named,
      type: asset.type,
      size: asset.size,
      description: asset.description,
      addedBy: person.id,
      savedFromPost: isSamePage ? asset.savedFromPost : null,
      fileId: files.copy(asset.fileId ?? notFound()).id,
    })
    return created({ pageName: target.name, folder: { name: folder.name }, asset: { id } })
  })
  live.changed(target.id, 'library')
  return answer
}

/** The other Page's Folder of the same name, the one nearest the top; made when it has none. */
function folderLike(store: Store, { name }: FolderRow, pageId: string) {
  const [same] = folderTreeRows(foldersOf(store, pageId).map(folderLine))
    .filter(({ folder }) => folder.name.toLowerCase() === name.toLowerCase())
    .toSorted((one, other) => one.depth - other.depth)
  return same?.folder ?? addFolder(store, pageId, name)
}

function makeFolder(call: PageCall): Answer {
  const { name, parentId } = valid(checkNewFolder(call.body))
  requireFreePlace(call, { name, parentId })
  return created({ folder: { id: addFolder(call.service.store, call.page.id, name, { parentId }).id } })
}

function moveFolder(call: PageCall): Answer {
  const { id, name } = folderAsked(call)
  const { parentId } = valid(checkNewFolder({ name, parentId: fieldsOf(call.body).parentId }))
  requireFreePlace(call, { folderId: id, name, parentId })
  call.service.store.change(folders, { id }, { parentId })
  return ok()
}

function renameFolder(call: PageCall): Answer {
  const { id, parentId, isBrand } = folderAsked(call)
  if (isBrand) invalid([{ field: 'parentId', rule: 'brand' }])
  const { name } = valid(checkNewFolder({ name: fieldsOf(call.body).name }))
  requireFreePlace(call, { folderId: id, name, parentId })
  call.service.store.change(folders, { id }, { name })
  return ok()
}

/** `holds` has the ids of what the person was told would go too. Nothing else does. */
function deleteFolder(call: PageCall): Answer {
  const { service, page } = call
  const { holds } = fieldsOf(call.body)
  const { id, isBrand } = folderAsked(call)
  if (isBrand) refuse(409, 'brand')
  const inside = folderAndInside(foldersOf(service.store, page.id).map(folderLine), id)
  const inFolder = service.store
    .list(assets, { pageId: page.id })
    .filter(({ folderId }) => inside.has(folderId))
  if (inFolder.some(({ fileId }) => fileId === null)) refuse(409, 'filing')
  const known = isTextList(holds) ? new Set([id, ...holds]) : undefined
  if (known && [...inside, ...inFolder.map(asset => asset.id)].some(held => !known.has(held)))
    refuse(409, 'holds_more')
  for (const asset of inFolder) dropAsset(service, asset)
  service.store.remove(folders, { id })
  return done()
}

function folderAsked({ service, page, path }: PageCall): FolderRow {
  return service.store.find(folders, { id: path('folderId'), pageId: page.id }) ?? notFound()
}

function requireFreePlace(
  { service, page }: PageCall,
  place: { readonly folderId?: string; readonly name: string; readonly parentId: string | null },
): void {
  const tree = foldersOf(service.store, page.id).map(folderLine)
  const rule = checkFolderPlace(tree, place)
  if (rule) invalid([{ field: 'parentId', rule }])
  const sibling = folderNamedIn(tree, place.parentId, place.name)
  if (sibling && sibling.id !== place.folderId) refuse(409, 'name_taken')
}
