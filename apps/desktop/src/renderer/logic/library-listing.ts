import { sumOf } from '@vellora/records/core/sums.ts'
import { ASSET_TYPES, type AssetType, type LibraryFolder } from '@vellora/records/library/library.ts'
import { LIBRARY_NAME_ORDER } from '@vellora/records/library/library-search.ts'
import { folderPath } from '@vellora/records/library/library-tree.ts'
import type { AssetCount, LibraryView, LibraryViewAsset } from '@vellora/records/library/library-view.ts'
import { shownFolderName } from './library.ts'

/** The first is the default. Only All offers "folder". */
const SORTS = ['newest', 'oldest', 'name', 'largest', 'folder'] as const
export type LibrarySort = (typeof SORTS)[number]
export const DEFAULT_SORT: LibrarySort = SORTS[0]

export type LibraryQuery = { readonly query: string; readonly type: AssetType | undefined }

export type LibraryListing = {
  /** Before the query and the type. */
  readonly total: number
  readonly assets: readonly LibraryViewAsset[]
  readonly chips: readonly { readonly type: AssetType; readonly count: number }[]
  /** What is in force: a type or sort that the view does not offer is dropped. */
  readonly type: AssetType | undefined
  readonly sort: LibrarySort
  readonly sorts: readonly LibrarySort[]
}

type Library = Pick<LibraryView, 'folders' | 'assets' | 'counts'>
type Order = (one: LibraryViewAsset, other: LibraryViewAsset) => number

/** Folding 20,000 names anew at each key press would be felt. */
const searchTexts = new WeakMap<LibraryViewAsset, string>()

/** The Assets of one Folder, or of the whole Library when `folderId` is `undefined`. */
export function libraryFolderView(
  { folders, assets, counts: storedCounts }: Library,
  folderId: string | undefined,
  { query, type: askedType }: LibraryQuery,
  askedSort: LibrarySort,
): LibraryListing {
  const isAll = folderId === undefined
  const inView = isAll ? assets : assets.filter(asset => asset.folderId === folderId)
  const counts = countBy(
    storedCounts?.filter(each => isAll || each.folderId === folderId) ?? inView,
    each => each.type,
  )
  const type = askedType && counts.has(askedType) ? askedType : undefined
  const sorts = SORTS.filter(sort => isAll || sort !== 'folder')
  const sort = sorts.includes(askedSort) ? askedSort : DEFAULT_SORT

  const words = searchWords(query)
  const isWhole = type === undefined && words.length === 0
  const folderNames = new Map(
    isAll ? folders.map(folder => [folder.id, searchReady(`${folder.name} ${shownFolderName(folder)}`)]) : [],
  )
  const matches = (asset: LibraryViewAsset) =>
    (type === undefined || asset.type === type) &&
    words.every(word => searchTextOf(asset).includes(word) || folderNames.get(asset.folderId)?.includes(word))

  return {
    total: sumOf([...counts.values()]),
    assets: (isWhole ? inView : inView.filter(matches)).toSorted(orderOf(sort, folders)),
    chips: ASSET_TYPES.filter(each => counts.has(each)).map(each => ({
      type: each,
      count: counts.get(each) ?? 0,
    })),
    type,
    sort,
    sorts,
  }
}

export function assetTotal({ assets, counts }: Library): number {
  return counts ? sumOf(counts.map(({ count }) => count)) : assets.length
}

/** For each Folder, the Assets in it and in the Folders below it. */
export function folderAssetCounts({ folders, assets, counts }: Library): ReadonlyMap<string, number> {
  const totals = new Map<string, number>()
  for (const [folderId, count] of countBy(counts ?? assets, each => each.folderId)) {
    for (const { id } of folderPath(folders, folderId)) totals.set(id, (totals.get(id) ?? 0) + count)
  }
  return totals
}

/** The Brand folder first, then by shown name. */
export function sortedFolders(folders: readonly LibraryFolder[]): readonly LibraryFolder[] {
  return folders.toSorted(
    (one, other) =>
      Number(other.isBrand) - Number(one.isBrand) ||
      LIBRARY_NAME_ORDER.compare(shownFolderName(one), shownFolderName(other)),
  )
}

export function searchWords(query: string): readonly string[] {
  return searchReady(query).split(/\s+/).filter(Boolean)
}

/** Without case, accents, vowel points, or the unseen direction marks that a copied name has. */
export function searchReady(text: string): string {
  return text
    .normalize('NFKD')
    .replace(/[\p{M}\p{Cf}]/gu, '')
    .toLowerCase()
}

export function searchTextOf(asset: LibraryViewAsset): string {
  const text = searchTexts.get(asset) ?? searchReady(`${asset.name} ${asset.description}`)
  searchTexts.set(asset, text)
  return text
}

function orderOf(sort: LibrarySort, folders: readonly LibraryFolder[]): Order {
  const byName: Order = (one, other) => LIBRARY_NAME_ORDER.compare(one.name, other.name)
  const byAge: Order = (one, other) =>
    one.addedAt < other.addedAt ? -1 : Number(one.addedAt > other.addedAt)
  switch (sort) {
    case 'newest':
      return (one, other) => byAge(other, one)
    case 'oldest':
      return byAge
    case 'name':
      return byName
    case 'largest':
      return (one, other) => other.size - one.size
    case 'folder': {
      const ranks = new Map(sortedFolders(folders).map(({ id }, rank) => [id, rank]))
      return (one, other) =>
        (ranks.get(one.folderId) ?? 0) - (ranks.get(other.folderId) ?? 0) || byName(one, other)
    }
  }
}

function countBy<Key>(
  assets: readonly (LibraryViewAsset | AssetCount)[],
  keyOf: (asset: LibraryViewAsset | AssetCount) => Key,
): ReadonlyMap<Key, number> {
  const counts = new Map<Key, number>()
  for (const asset of assets) {
    const key = keyOf(asset)
    counts.set(key, (counts.get(key) ?? 0) + ('count' in asset ? asset.count : 1))
  }
  return counts
}
