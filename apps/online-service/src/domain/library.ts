import { randomUUID } from 'node:crypto'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import {
  ASSET_TYPES,
  BRAND_FOLDER_NAME,
  type LibraryAsset,
  type LibraryFolder,
} from '@vellora/records/library/library.ts'
import type { LibraryContents } from '@vellora/records/library/library-cache.ts'
import { LIBRARY_GRACE_DAYS, LIBRARY_PROTECTING_POST_STATES } from '@vellora/records/library/library-room.ts'
import type { PipelineLink } from '@vellora/records/library/library-use.ts'
import { assetsForPipeline } from '@vellora/records/library/pipeline-assets.ts'
import { canResumeUpload } from '@vellora/records/library/upload.ts'
import { json, narrowed, oneOf, type RowOf, type Store, table } from '../base/database.ts'
import { eachAlone } from '../base/each-alone.ts'
import type { Service } from '../base/service-context.ts'
import { pipelinesOf } from './pipelines.ts'
import { posts } from './posts/posts.ts'

/** Ask `foldersOf` for a Page's: it makes the Brand folder, which every Library has. */
export const folders = table('folders', {
  id: 'text',
  pageId: 'text',
  name: 'text',
  isBrand: 'yes',
  parentId: 'text?',
})
export type FolderRow = RowOf<typeof folders>

export const assets = table('assets', {
  id: 'text',
  pageId: 'text',
  folderId: 'text',
  name: 'text',
  type: oneOf(ASSET_TYPES),
  size: 'number',
  description: 'text',
  filedByAgent: 'yes',
  /** A person's id. */
  addedBy: 'text?',
  addedAt: 'text',
  savedFromPost: 'text?',
  /** In `service.files`; none while its upload is not finished. */
  fileId: 'text?',
})
export type AssetRow = RowOf<typeof assets>
const assetFiles = narrowed(assets, 'id', 'pageId', 'fileId')

/** A row of `ASSET_COUNTS`. */
const assetCounts = table('assetCounts', {
  folderId: 'text',
  type: oneOf(ASSET_TYPES),
  count: 'number',
  bytes: 'number',
})

const ASSET_COUNTS = `
  SELECT folderId, type, count(*) AS count, sum(size) AS bytes
  FROM assets WHERE pageId = ? AND fileId IS NOT NULL GROUP BY folderId, type`

const NEWEST_ASSETS = `
  SELECT * FROM assets WHERE rowid IN (
    SELECT rowid FROM assets WHERE pageId = ? AND fileId IS NOT NULL ORDER BY addedAt DESC, rowid LIMIT ?)
  ORDER BY addedAt, rowid`

/** What each Pipeline links of the Library; one that links nothing has no row. */
const pipelineLinks = table('pipelineLinks', {
  pipelineId: 'text',
  linked: json<readonly PipelineLink[]>(),
})

/** How much a Page's Library may hold; one without a row has no limit. */
export const libraryRooms = table('libraryRooms', {
  pageId: 'text',
  maxBytes: 'number',
  /** Since when it holds more than that. */
  overSince: 'text?',
})

export const LIBRARY_TABLES = `
  CREATE TABLE folders (
    id TEXT PRIMARY KEY,
    pageId TEXT NOT NULL REFERENCES pages (id) ON DELETE CASCADE,
    name TEXT NOT NULL,
    isBrand INTEGER NOT NULL,
    parentId TEXT REFERENCES folders (id) ON DELETE CASCADE
  ) STRICT;
  CREATE INDEX foldersOfPage ON folders (pageId);
  CREATE TABLE assets (
    id TEXT PRIMARY KEY,
    pageId TEXT NOT NULL REFERENCES pages (id) ON DELETE CASCADE,
    folderId TEXT NOT NULL REFERENCES folders (id) ON DELETE CASCADE,
    name TEXT NOT NULL,
    type TEXT NOT NULL,
    size INTEGER NOT NULL,
    description TEXT NOT NULL,
    filedByAgent INTEGER NOT NULL,
    addedBy TEXT,
    addedAt TEXT NOT NULL,
    savedFromPost TEXT,
    fileId TEXT
  ) STRICT;
  CREATE INDEX assetsOfPage ON assets (pageId, addedAt);
  CREATE TABLE pipelineLinks (
    pipelineId TEXT PRIMARY KEY REFERENCES pipelines (id) ON DELETE CASCADE,
    linked TEXT NOT NULL
  ) STRICT;
  CREATE TABLE libraryRooms (
    pageId TEXT PRIMARY KEY REFERENCES pages (id) ON DELETE CASCADE,
    maxBytes INTEGER NOT NULL,
    overSince TEXT
  ) STRICT;
`

/** Files could be renamed to names without an ending, by which no Post's step found them. */
export const ASSET_ENDINGS = `
  UPDATE assets SET name = name || CASE type WHEN 'image' THEN '.jpg' WHEN 'video' THEN '.mp4' ELSE '.mp3' END
  WHERE type IN ('image', 'video', 'audio')
    AND (name LIKE '%.' OR rtrim(lower(name), 'abcdefghijklmnopqrstuvwxyz0123456789') NOT LIKE '%.')
    AND NOT EXISTS (SELECT 1 FROM assets AS other WHERE other.pageId = assets.pageId
      AND lower(other.name) = lower(assets.name)
        || CASE assets.type WHEN 'image' THEN '.jpg' WHEN 'video' THEN '.mp4' ELSE '.mp3' END)
    AND NOT EXISTS (SELECT 1 FROM recipeVersions JOIN pipelines ON pipelines.id = pipelineId
      WHERE pipelines.pageId = assets.pageId AND instr(steps, '/' || assets.name || '"'));`

/** All that `ASSET_COUNTS` reads, so that it looks at no row. */
export const ASSET_COUNTS_INDEX = 'CREATE INDEX assetCounts ON assets (pageId, folderId, type, fileId, size);'

/** A Page's Folders, the Brand folder first. */
export function foldersOf(store: Store, pageId: string): readonly FolderRow[] {
  if (store.count(folders, { pageId, isBrand: true }) === 0)
    addFolder(store, pageId, BRAND_FOLDER_NAME, { isBrand: true })
  return store.list(folders, { pageId }, 'isBrand DESC, rowid')
}

export function addFolder(
  store: Store,
  pageId: string,
  name: string,
  given: { readonly isBrand?: boolean; readonly parentId?: string | null } = {},
): FolderRow {
  const folder = { id: randomUUID(), pageId, name, isBrand: false, parentId: null, ...given }
  store.insert(folders, folder)
  return folder
}

/** A new Asset; it is in the Library once it has its file. */
export function addAsset(
  { store, now }: Pick<Service, 'store' | 'now'>,
  given: Pick<AssetRow, 'pageId' | 'folderId' | 'name' | 'type' | 'size'> & Partial<AssetRow>,
): AssetRow {
  const asset: AssetRow = {
    id: randomUUID(),
    description: '',
    filedByAgent: false,
    addedBy: null,
    addedAt: new Date(now()).toISOString(),
    savedFromPost: null,
    fileId: null,
    ...given,
  }
  store.insert(assets, asset)
  return asset
}

/** The Assets whose files are there, the oldest first. */
export function assetsOf(store: Store, pageId: string): readonly AssetRow[] {
  return store.list(assets, { pageId }, 'addedAt, rowid').filter(({ fileId }) => fileId !== null)
}

export function dropAsset({ store, files, uploads }: Service, { id, fileId }: AssetRow): void {
  store.remove(assets, { id })
  if (fileId === null) uploads.drop(assetUploadName(id))
  else files.remove(fileId)
}

export function assetUploadName(assetId: string): string {
  return `library/${assetId}`
}

/** Frees the room and the Folders held by uploads that are too old to be picked up again. */
export function dropStaleReservations(service: Service): void {
  eachAlone(service.store.list(assets, { fileId: null }), asset => {
    if (!canResumeUpload(asset.addedAt, service.now()))
      service.store.transaction(() => dropAsset(service, asset))
  })
}

/** In the order of `assetsOf`. */
export function newestAssetsOf(store: Store, pageId: string, most: number): readonly AssetRow[] {
  return store.select(assets, NEWEST_ASSETS, pageId, most)
}

/** How many Assets of each type lie in each Folder, and how large they are together. */
export function assetCountsOf(store: Store, pageId: string): readonly RowOf<typeof assetCounts>[] {
  return store.select(assetCounts, ASSET_COUNTS, pageId)
}

export function hasAsset(store: Store, pageId: string, id: string): boolean {
  return typeof store.find(assetFiles, { id, pageId })?.fileId === 'string'
}

export function usedBytes(store: Store, pageId: string): number {
  return sumOf(assetCountsOf(store, pageId).map(({ bytes }) => bytes))
}

/** A Page's Folders and Assets, as the records' rules about them take them. */
export function libraryContents(store: Store, pageId: string): LibraryContents {
  return { folders: foldersOf(store, pageId).map(folderLine), assets: assetsOf(store, pageId).map(assetLine) }
}

export function folderLine({ id, pageId, name, isBrand, parentId }: FolderRow): LibraryFolder {
  return { id, pageId, name, isBrand, ...(parentId !== null && { parentId }) }
}

export function assetLine({ id, pageId, folderId, name, type, size }: AssetRow): LibraryAsset {
  return { id, pageId, folderId, name, type, size }
}

export function linksOf(store: Store, pipelineId: string): readonly PipelineLink[] {
  return store.find(pipelineLinks, { pipelineId })?.linked ?? []
}

export function setLinks(store: Store, pipelineId: string, linked: readonly PipelineLink[]): void {
  store.remove(pipelineLinks, { pipelineId })
  store.insert(pipelineLinks, { pipelineId, linked })
}

/** When a Library that holds too much has to fit again. */
export function graceEndsAt(overSince: string): string {
  return new Date(Date.parse(overSince) + LIBRARY_GRACE_DAYS * DAY_MS).toISOString()
}

/** A Library that holds too much for too long loses its oldest files, but none that a Post under way may need. */
export function passLibraryRooms(service: Service): void {
  const { store, live, now } = service
  eachAlone(store.list(libraryRooms, {}), ({ pageId, maxBytes, overSince }) => {
    const isOver = usedBytes(store, pageId) > maxBytes
    if (isOver !== (overSince !== null)) {
      store.change(libraryRooms, { pageId }, { overSince: isOver ? new Date(now()).toISOString() : null })
      live.changed(pageId, 'library')
    } else if (overSince !== null && Date.parse(graceEndsAt(overSince)) <= now()) {
      store.transaction(() => dropOldest(service, pageId, maxBytes))
      live.changed(pageId, 'library')
    }
  })
}

function dropOldest(service: Service, pageId: string, maxBytes: number): void {
  const { store } = service
  const needed = neededAssets(store, pageId)
  let used = usedBytes(store, pageId)
  for (const asset of assetsOf(store, pageId)) {
    if (used <= maxBytes) return
    if (needed.has(asset.id)) continue
    dropAsset(service, asset)
    used -= asset.size
  }
}

function neededAssets(store: Store, pageId: string): ReadonlySet<string> {
  const contents = libraryContents(store, pageId)
  const underWay = new Set(
    LIBRARY_PROTECTING_POST_STATES.flatMap(state =>
      store.list(posts, { pageId, state }).map(({ pipelineId }) => pipelineId),
    ),
  )
  const busy = pipelinesOf(store, pageId).filter(({ id }) => underWay.has(id))
  return new Set(
    busy.flatMap(({ id }) => assetsForPipeline(contents, linksOf(store, id)).map(asset => asset.id)),
  )
}
