import {
  fieldsOf,
  isOneOf,
  isRecord,
  isText,
  isWholePositive,
  type ReadResult,
  readEach,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { ASSET_MAX_BYTES, ASSET_TYPES, type LibraryAsset, type LibraryFolder } from './library.ts'

/** In each language that the window shows it in: a Member who reads "מוזיקה" there makes a Folder of that name. */
const MUSIC_FOLDER_NAMES = ['music', 'מוזיקה']

export type LibraryContents = {
  readonly folders: readonly LibraryFolder[]
  readonly assets: readonly LibraryAsset[]
}

/** Whether a Folder is the one whose songs Posts are made with. */
export function isMusicFolder(name: string): boolean {
  return MUSIC_FOLDER_NAMES.includes(name.toLowerCase())
}

/** The Folders and Assets of a Page's Library. */
export function readLibraryContents(body: unknown, pageId: string): ReadResult<LibraryContents> {
  const { folders: givenFolders, assets: givenAssets } = fieldsOf(body)
  if (!Array.isArray(givenFolders) || !Array.isArray(givenAssets)) {
    return unreadable(t("The Library's answer is not a list of Folders and Assets."))
  }
  const folders = readEach(givenFolders, row => readFolder(row, pageId), notAFolder)
  const ids = new Set(folders.values.map(({ id }) => id))
  const lost = folders.values.filter(({ parentId }) => parentId !== undefined && !ids.has(parentId))
  const assets = readEach(givenAssets, row => readAsset(row, pageId), notAnAsset)
  const problems = [...folders.problems, ...lost.map(({ name }) => notAFolder(name)), ...assets.problems]
  return problems.length > 0
    ? { ok: false, problems }
    : { ok: true, value: { folders: folders.values, assets: assets.values } }
}

/** The name of an Asset's copy on this Computer: its id, with the ending that programs go by. */
export function cacheFileName({ id, name }: Pick<LibraryAsset, 'id' | 'name'>): string {
  const ending = /\.[a-z0-9]{1,8}$/i.exec(name)?.[0] ?? ''
  return id + ending.toLowerCase()
}

function notAFolder(value: string | number): string {
  return t("Folder {number} in the Library's answer is not one of this Page's Folders.", { number: value })
}

function notAnAsset(value: number): string {
  return t("Asset {number} in the Library's answer is not one of this Page's Assets.", { number: value })
}

function readFolder(row: unknown, pageId: string): LibraryFolder | undefined {
  if (!isRecord(row) || row.pageId !== pageId) return undefined
  const { id, name, isBrand, parentId = null } = row
  if (!isRecordId(id) || !isText(name) || typeof isBrand !== 'boolean') return undefined
  if (parentId === null) return { id, pageId, name, isBrand }
  return isRecordId(parentId) && parentId !== id ? { id, pageId, name, isBrand, parentId } : undefined
}

function readAsset(row: unknown, pageId: string): LibraryAsset | undefined {
  if (!isRecord(row) || row.pageId !== pageId) return undefined
  const { id, folderId, name, type, size } = row
  if (!isRecordId(id) || !isRecordId(folderId) || !isText(name) || !isOneOf(ASSET_TYPES, type))
    return undefined
  if (!isWholePositive(size) || size > ASSET_MAX_BYTES) return undefined
  return { id, pageId, folderId, name, type, size }
}
