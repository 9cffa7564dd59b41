import { fieldsOf, isCount, type ReadResult, typedText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { by, oneOf, optional, orElse, type Read, readable, readerOf } from '../core/shape.ts'
import { readPostCoverRef } from '../posts/post-thumbnail.ts'
import { ASSET_TYPES, type LibraryAsset, type LibraryFolder } from './library.ts'
import { readLibraryContents } from './library-cache.ts'
import { type LibraryRoom, readLibraryRoom } from './library-room.ts'
import { type LibraryPipeline, readLibraryPipelines } from './library-use.ts'

const readMore = readerOf({
  description: by(typedText),
  filedByAgent: orElse(oneOf([true]), false),
  addedBy: by(typedText),
  /** The Post that it was saved from. */
  savedFromPost: orElse(isRecordId, null),
  postCover: optional(by(readPostCoverRef)),
  addedAt: by(typedText),
})
export type LibraryViewAsset = LibraryAsset & Read<typeof readMore>

export type LibraryView = {
  readonly folders: readonly LibraryFolder[]
  readonly assets: readonly LibraryViewAsset[]
  readonly pipelines: readonly LibraryPipeline[]
  readonly room?: LibraryRoom
  /** What the whole Library holds, where only its newest Assets were asked for. */
  readonly counts?: readonly AssetCount[]
}

/** How many Assets of a type lie in a Folder. */
const readAssetCount = readerOf({ folderId: isRecordId, type: oneOf(ASSET_TYPES), count: isCount })
export type AssetCount = Read<typeof readAssetCount>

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
      assets: contents.value.assets.flatMap((asset, place) => {
        const more = readMore(given[place])
        return more ? [{ ...asset, ...more }] : []
      }),
      pipelines: pipelines.value,
      ...(room && { room }),
      ...(Array.isArray(counts) && { counts: readable(counts, readAssetCount) }),
    },
  }
}
