import { LINKED_ASSETS_MAX, type PipelineLink, readPipelineLink } from './library-use.ts'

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
