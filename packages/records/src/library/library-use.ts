import { allRead, fieldsOf, isText, type ReadResult, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import type { LibraryContents } from './library-cache.ts'
import { folderPath } from './library-tree.ts'

/** How many links a Pipeline can have into the Library. */
export const LINKED_ASSETS_MAX = 200

/** What a Pipeline's Posts may use: a Folder with all inside it, an Asset, or not this one of a Folder. */
export type PipelineLink =
  { readonly folderId: string } | { readonly assetId: string } | { readonly leftOutAssetId: string }

export type LibraryPipeline = {
  readonly id: string
  readonly name: string
  readonly linked: readonly PipelineLink[]
}

/** The Pipelines that use an Asset; `via` names the linked Folder that it comes from. */
export type AssetUse =
  | { readonly everyPipeline: true }
  | {
      readonly everyPipeline: false
      readonly pipelines: readonly {
        readonly id: string
        readonly name: string
        readonly via: string | null
      }[]
    }

/** The Pipelines that link something of the Library. */
export function readLibraryPipelines(body: unknown): ReadResult<readonly LibraryPipeline[]> {
  const { pipelines } = fieldsOf(body)
  if (!Array.isArray(pipelines)) {
    return unreadable(t("The Library's answer does not list the Pipelines that use it."))
  }
  return allRead(Array.from(pipelines, (row, index) => readPipeline(row, index + 1)))
}

/** A link that names exactly one thing. */
export function readPipelineLink(value: unknown): PipelineLink | undefined {
  const { folderId, assetId, leftOutAssetId } = fieldsOf(value)
  const named = [folderId, assetId, leftOutAssetId].filter(id => id !== undefined)
  if (named.length !== 1) return undefined
  if (isRecordId(folderId)) return { folderId }
  if (isRecordId(assetId)) return { assetId }
  return isRecordId(leftOutAssetId) ? { leftOutAssetId } : undefined
}

export function usedByAsset(
  { folders, assets }: LibraryContents,
  pipelines: readonly LibraryPipeline[],
  assetId: string,
): AssetUse {
  const asset = assets.find(({ id }) => id === assetId)
  const path = asset ? folderPath(folders, asset.folderId).toReversed() : []
  const [folder] = path
  if (!folder) return { everyPipeline: false, pipelines: [] }
  if (folder.isBrand) return { everyPipeline: true }
  const users = pipelines.flatMap(({ id, name, linked }) => {
    const via = leavesOut(linked, assetId) ? undefined : path.find(each => linksFolder(linked, each.id))
    return via || linksAsset(linked, assetId) ? [{ id, name, via: via?.name ?? null }] : []
  })
  return { everyPipeline: false, pipelines: users }
}

export function linksFolder(links: readonly PipelineLink[], folderId: string): boolean {
  return links.some(link => 'folderId' in link && link.folderId === folderId)
}

export function linksAsset(links: readonly PipelineLink[], assetId: string): boolean {
  return links.some(link => 'assetId' in link && link.assetId === assetId)
}

export function leavesOut(links: readonly PipelineLink[], assetId: string): boolean {
  return links.some(link => 'leftOutAssetId' in link && link.leftOutAssetId === assetId)
}

function readPipeline(row: unknown, place: number): ReadResult<LibraryPipeline> {
  const { id, name, linked } = fieldsOf(row)
  if (!isRecordId(id) || !isText(name) || !Array.isArray(linked)) {
    return unreadable(
      t("Pipeline {number} in the Library's answer is not a Pipeline with its links.", { number: place }),
    )
  }
  const links = Array.from(linked, readPipelineLink)
  const sound = links.filter(link => link !== undefined)
  const sentence = t(
    "A link of Pipeline {number} in the Library's answer is neither a Folder nor an Asset.",
    {
      number: place,
    },
  )
  return sound.length < links.length
    ? { ok: false, problems: links.filter(link => link === undefined).map(() => sentence) }
    : { ok: true, value: { id, name, linked: sound } }
}
