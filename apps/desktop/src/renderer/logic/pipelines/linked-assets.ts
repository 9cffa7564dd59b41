import { t } from '@vellora/records/core/words.ts'
import type { AssetType, LibraryAsset, LibraryFolder } from '@vellora/records/library/library.ts'
import { LIBRARY_NAME_ORDER } from '@vellora/records/library/library-search.ts'
import { folderPath, foldersIn, folderTreeRows } from '@vellora/records/library/library-tree.ts'
import {
  LINKED_ASSETS_MAX,
  linksAsset,
  linksFolder,
  type PipelineLink,
} from '@vellora/records/library/library-use.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { keyOf } from '@vellora/records/library/pipeline-assets.ts'
import { isLyricsFile } from '@vellora/records/library/pipeline-songs.ts'
import { describeAsset, folderCountsLine, shownFolderName } from '../library.ts'
import { searchReady, searchTextOf, searchWords } from '../library-listing.ts'

export const LINK_CHOICES_SHOWN = 100

export type LinkedCard = {
  readonly key: string
  readonly kind: 'folder' | 'asset'
  readonly link: PipelineLink
  readonly name: string
  readonly detail: string
  readonly assetType: AssetType | null
}

export type LinkPickerRow = LinkedCard & {
  readonly ticked: boolean
  readonly disabled: boolean
  readonly depth: number
}

export type LinkedFilesCount = Readonly<Record<'audio' | 'pictures' | 'videos' | 'lyrics', number>>

type Library = Pick<LibraryView, 'folders' | 'assets'>
type Links = readonly PipelineLink[]

/** A Pipeline's Linked assets card. Links to what is gone are passed over. */
export function linkedAssetsView(library: Library, links: Links) {
  const { folders, assets } = library
  const cards = links.flatMap((link): LinkedCard[] => {
    const folder = 'folderId' in link && folders.find(({ id }) => id === link.folderId)
    const asset = 'assetId' in link && assets.find(({ id }) => id === link.assetId)
    if (asset) return [assetCard(asset, assetPlace(folders, asset))]
    if (!folder) return []
    const detail = folderCountsLine(library, folder.id, leftOutIds(links))
    return [{ ...folderCard(folder, detail), name: pathWords(folders, folder.id) }]
  })
  return {
    title: t('Linked assets'),
    lead: t('The agent uses only these and the Brand folder from the Library.'),
    linkButton: t('Link a Folder or Asset'),
    brand: folders.some(({ isBrand }) => isBrand)
      ? { name: t('Brand folder'), detail: t('Always linked') }
      : null,
    cards,
  }
}

/** What a Pipeline can link: Folders (as a tree unless there is a query), then Assets. Never the Brand folder. */
export function linkPickerRows(library: Library, links: Links, query: string) {
  const words = searchWords(query)
  const hasAllWords = (text: string) => words.every(word => text.includes(word))
  const brandId = library.folders.find(({ isBrand }) => isBrand)?.id
  const offered = byName(library.folders.filter(({ isBrand }) => !isBrand))
  const folders =
    words.length === 0
      ? folderTreeRows(offered)
      : offered
          .filter(folder => hasAllWords(searchReady(`${folder.name} ${shownFolderName(folder)}`)))
          .map(folder => ({ folder, depth: 0 }))
  const assets = byName(
    library.assets.filter(asset => asset.folderId !== brandId && hasAllWords(searchTextOf(asset))),
  )

  const shownFolders = folders.slice(0, LINK_CHOICES_SHOWN)
  const rows = [
    ...shownFolders.map(({ folder, depth }) => ({
      ...folderRow(library, links, folder, words.length > 0),
      depth,
    })),
    ...assets
      .slice(0, LINK_CHOICES_SHOWN - shownFolders.length)
      .map(asset => assetRow(library, links, asset)),
  ]
  const matching = folders.length + assets.length
  const note =
    matching > rows.length
      ? t('Showing the first {shown} of {matching}. Type to narrow the list.', {
          shown: LINK_CHOICES_SHOWN,
          matching,
        })
      : null
  return { rows, matching, note }
}

/** What lies right inside a linked Folder. */
export function folderContents(library: Library, links: Links, folderId: string) {
  const leftOut = leftOutIds(links)
  return {
    folders: byName(foldersIn(library.folders, folderId)).map(folder => ({
      id: folder.id,
      name: shownFolderName(folder),
      detail: folderCountsLine(library, folder.id, leftOut),
    })),
    files: byName(library.assets.filter(asset => asset.folderId === folderId)).map(asset => ({
      id: asset.id,
      name: asset.name,
      detail: describeAsset(asset),
      assetType: asset.type,
      leftOut: leftOut.has(asset.id),
    })),
  }
}

/** Counts the Assets that are linked on their own or lie directly in a linked Folder. */
export function linkedFilesCount(
  { assets, pipelines }: Pick<LibraryView, 'assets' | 'pipelines'>,
  pipelineId: string,
): LinkedFilesCount {
  const links = pipelines.find(({ id }) => id === pipelineId)?.linked ?? []
  const linked = assets.filter(({ id, folderId }) => linksAsset(links, id) || linksFolder(links, folderId))
  const ofType = (type: AssetType) => linked.filter(asset => asset.type === type)
  return {
    audio: ofType('audio').length,
    pictures: ofType('image').length,
    videos: ofType('video').length,
    lyrics: linked.filter(isLyricsFile).length,
  }
}

function folderRow(library: Library, links: Links, folder: LibraryFolder, isSearch: boolean) {
  const { id, parentId } = folder
  const isLinked = linksFolder(links, id)
  const through = isLinked ? undefined : nearestLinked(library, links, id)
  const folderDetail = folderCountsLine(library, id)
  const place =
    isSearch && parentId !== undefined
      ? [t('in {folder}', { folder: pathWords(library.folders, parentId) })]
      : []
  const detail = through
    ? t('{folderDetail} · used through the {through} Folder', {
        folderDetail,
        through: shownFolderName(through),
      })
    : [folderDetail, ...place].join(' · ')
  return {
    ...folderCard(folder, detail),
    ticked: isLinked || through !== undefined,
    disabled: isShut(links, isLinked, through),
  }
}

function assetRow(library: Library, links: Links, asset: LibraryAsset): LinkPickerRow {
  const isLinked = linksAsset(links, asset.id)
  const through = isLinked ? undefined : nearestLinked(library, links, asset.folderId)
  const detail = through
    ? t('{asset} · used through the {folder} Folder', {
        asset: describeAsset(asset),
        folder: shownFolderName(through),
      })
    : assetPlace(library.folders, asset)
  return {
    ...assetCard(asset, detail),
    ticked: isLinked,
    disabled: isShut(links, isLinked, through),
    depth: 0,
  }
}

function isShut(links: Links, isLinked: boolean, through: LibraryFolder | undefined): boolean {
  return !isLinked && (through !== undefined || links.length >= LINKED_ASSETS_MAX)
}

function nearestLinked({ folders }: Library, links: Links, folderId: string): LibraryFolder | undefined {
  return folderPath(folders, folderId).findLast(({ id }) => linksFolder(links, id))
}

function folderCard(folder: LibraryFolder, detail: string): LinkedCard {
  const link = { folderId: folder.id }
  return { key: keyOf(link), kind: 'folder', link, name: shownFolderName(folder), detail, assetType: null }
}

function assetCard({ id, name, type }: LibraryAsset, detail: string): LinkedCard {
  const link = { assetId: id }
  return { key: keyOf(link), kind: 'asset', link, name, detail, assetType: type }
}

function assetPlace(folders: Library['folders'], asset: LibraryAsset): string {
  const value = pathWords(folders, asset.folderId) || t('a Folder')
  return t('{asset} · in {folder}', { asset: describeAsset(asset), folder: value })
}

function pathWords(folders: Library['folders'], folderId: string): string {
  return folderPath(folders, folderId).map(shownFolderName).join('/')
}

function leftOutIds(links: Links): ReadonlySet<string> {
  return new Set(links.flatMap(link => ('leftOutAssetId' in link ? [link.leftOutAssetId] : [])))
}

function byName<Item extends { readonly id: string; readonly name: string }>(
  items: readonly Item[],
): readonly Item[] {
  return items.toSorted(
    (one, other) => LIBRARY_NAME_ORDER.compare(one.name, other.name) || one.id.localeCompare(other.id),
  )
}
