import type { LibraryAsset, LibraryFolder } from '@vellora/records/library/library.ts'
import { folderAndInside } from '@vellora/records/library/library-tree.ts'
import type { PipelineLink } from '@vellora/records/library/library-use.ts'
import { keyOf } from '@vellora/records/library/pipeline-assets.ts'

export type Links = readonly PipelineLink[]

type Library = {
  readonly folders: readonly LibraryFolder[]
  readonly assets: readonly Pick<LibraryAsset, 'id' | 'folderId'>[]
}

export function toggledLink(links: Links, link: PipelineLink): Links {
  const others = links.filter(other => keyOf(other) !== keyOf(link))
  return others.length < links.length ? others : [...links, link]
}

export function sameLinks(one: Links, other: Links): boolean {
  const keys = new Set(one.map(keyOf))
  return one.length === other.length && other.every(link => keys.has(keyOf(link)))
}

/** Makes an edit once more on what somebody else has saved since it began. */
export function rebasedLinks(basedOn: Links, edited: Links, stored: Links): Links {
  const added = addedLinks(basedOn, edited).filter(link => !hasLink(stored, link))
  return [...stored.filter(link => hasLink(edited, link) || !hasLink(basedOn, link)), ...added]
}

export function addedLinks(basedOn: Links, edited: Links): Links {
  return edited.filter(link => !hasLink(basedOn, link))
}

export function hasLink(links: Links, link: PipelineLink): boolean {
  return links.some(other => keyOf(other) === keyOf(link))
}

/** Drops the links to what is gone, and the left-out Assets that lie in no linked Folder. */
export function fittedLinks({ folders, assets }: Library, links: Links): Links {
  const covered = new Set(
    links.flatMap(link => ('folderId' in link ? [...folderAndInside(folders, link.folderId)] : [])),
  )
  return links.filter(link => {
    if ('folderId' in link) return folders.some(({ id }) => id === link.folderId)
    if ('assetId' in link) return assets.some(({ id }) => id === link.assetId)
    return assets.some(({ id, folderId }) => id === link.leftOutAssetId && covered.has(folderId))
  })
}
