import type { LibraryAsset, LibraryFolder } from './library.ts'
import { isMusicFolder, type LibraryContents } from './library-cache.ts'
import { folderAndInside } from './library-tree.ts'
import {
  LINKED_ASSETS_MAX,
  leavesOut,
  linksAsset,
  linksFolder,
  type PipelineLink,
  readPipelineLink,
} from './library-use.ts'

/** The Assets that a Pipeline's Posts may use, those of the Brand folder always among them. */
export function assetsForPipeline(
  { folders, assets }: LibraryContents,
  links: readonly PipelineLink[],
): readonly LibraryAsset[] {
  const brand = brandFoldersOf(folders)
  const linked = new Set(
    links.flatMap(link => ('folderId' in link ? [...folderAndInside(folders, link.folderId)] : [])),
  )
  return assets.filter(
    ({ id, folderId }) =>
      brand.has(folderId) || linksAsset(links, id) || (linked.has(folderId) && !leavesOut(links, id)),
  )
}

/** The same without what is the Page's Brand. */
export function ownAssetsOf(
  contents: LibraryContents,
  links: readonly PipelineLink[],
): readonly LibraryAsset[] {
  const brand = brandFoldersOf(contents.folders)
  return assetsForPipeline(contents, links).filter(({ folderId }) => !brand.has(folderId))
}

/** The Folder of music that a Pipeline links by itself; one that comes with its parent does not count. */
export function musicFolderOf(
  folders: readonly LibraryFolder[],
  links: readonly PipelineLink[],
): LibraryFolder | undefined {
  return folders.find(({ id, name }) => isMusicFolder(name) && linksFolder(links, id))
}

/** The ids of the Music Folder and of all Folders inside it. */
export function musicFoldersOf(
  folders: readonly LibraryFolder[],
  links: readonly PipelineLink[],
): ReadonlySet<string> {
  const folder = musicFolderOf(folders, links)
  return folder ? folderAndInside(folders, folder.id) : new Set()
}

/** A Pipeline's links as they were chosen, each once; null when one of them is none. */
export function readLinksToSave(typed: unknown): readonly PipelineLink[] | null {
  if (!Array.isArray(typed) || typed.length > LINKED_ASSETS_MAX) return null
  const links = new Map<string, PipelineLink>()
  for (const entry of typed) {
    const link = readPipelineLink(entry)
    if (!link) return null
    if (!links.has(keyOf(link))) links.set(keyOf(link), link)
  }
  return [...links.values()]
}

export function keyOf(link: PipelineLink): string {
  if ('folderId' in link) return `folder:${link.folderId}`
  return 'assetId' in link ? `asset:${link.assetId}` : `out:${link.leftOutAssetId}`
}

function brandFoldersOf(folders: readonly LibraryFolder[]): ReadonlySet<string> {
  return new Set(folders.filter(({ isBrand }) => isBrand).map(({ id }) => id))
}
