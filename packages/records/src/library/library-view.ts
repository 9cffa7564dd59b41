import { fieldsOf, isCount, isOneOf, type ReadResult, typedText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { type PostCoverRef, readPostCoverRef } from '../posts/post-thumbnail.ts'
import { ASSET_TYPES, type AssetType, type LibraryAsset, type LibraryFolder } from './library.ts'
import { readLibraryContents } from './library-cache.ts'
import { type LibraryRoom, readLibraryRoom } from './library-room.ts'
import { type LibraryPipeline, readLibraryPipelines } from './library-use.ts'

export type LibraryViewAsset = LibraryAsset & {
  readonly description: string
  readonly filedByAgent: boolean
  readonly addedBy: string
  /** The Post that it was saved from. */
  readonly savedFromPost: string | null
  readonly postCover?: PostCoverRef
  readonly addedAt: string
}

export type LibraryView = {
  readonly folders: readonly LibraryFolder[]
  readonly assets: readonly LibraryViewAsset[]
  readonly pipelines: readonly LibraryPipeline[]
  readonly room?: LibraryRoom
  /** What the whole Library holds, where only its newest Assets were asked for. */
  readonly counts?: readonly AssetCount[]
}

/** How many Assets of a type lie in a Folder. */
export type AssetCount = {
  readonly folderId: string
  readonly type: AssetType
  readonly count: number
}

/** All that the Library screen shows of a Page's Library. */
export function readLibraryView(body: unknown, pageId: string): ReadResult<LibraryView> {
  const contents = readLibraryContents(body, pageId)
  const pipelines = readLibraryPipelines(body)
  if (!contents.ok || !pipelines.ok) {
    const problems = [contents, pipelines].flatMap(read => (read.ok ? [] : read.problems))
    return { ok: false, problems }
  }
  const { assets, counts } = fieldsOf(body)
  const given: readonly unknown[] = Array.isArray(assets) ? assets : []
  const room = readLibraryRoom(body)
  return {
    ok: true,
    value: {
      folders: contents.value.folders,
      assets: contents.value.assets.map((asset, place) => ({ ...asset, ...viewFields(given[place]) })),
      pipelines: pipelines.value,
      ...(room && { room }),
      ...(Array.isArray(counts) && { counts: counts.filter(isAssetCount) }),
    },
  }
}

function isAssetCount(value: unknown): value is AssetCount {
  const { folderId, type, count } = fieldsOf(value)
  return isRecordId(folderId) && isOneOf(ASSET_TYPES, type) && isCount(count)
}

function viewFields(row: unknown): Omit<LibraryViewAsset, keyof LibraryAsset> {
  const { description, filedByAgent, addedBy, savedFromPost, addedAt, postCover } = fieldsOf(row)
  const cover = readPostCoverRef(postCover)
  return {
    description: typedText(description),
    filedByAgent: filedByAgent === true,
    addedBy: typedText(addedBy),
    savedFromPost: isRecordId(savedFromPost) ? savedFromPost : null,
    ...(cover && { postCover: cover }),
    addedAt: typedText(addedAt),
  }
}
