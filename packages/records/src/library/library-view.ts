import { fieldsOf, isCount, isText, isTextList, type ReadResult, typedText } from '../core/parsed.ts'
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
  /** By which the online service knows what has changed since. */
  readonly asOf?: string
  /** Where only the Assets that have changed were asked for: the ids of those that are not there any more. */
  readonly gone?: readonly string[]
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
  const { assets, counts, asOf, gone } = fieldsOf(body)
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
      ...(isText(asOf) && { asOf }),
      ...(isTextList(gone) && { gone }),
    },
  }
}

/** A Library that was read earlier, with what has changed since. Any other answer is the whole Library by itself. */
export function libraryNow(before: LibraryView, { gone, ...now }: LibraryView): LibraryView {
  if (!gone) return now
  const changed = new Map(now.assets.map(asset => [asset.id, asset]))
  const left = new Set(gone)
  const known = new Set(before.assets.map(({ id }) => id))
  return {
    ...now,
    assets: [
      ...before.assets.filter(({ id }) => !left.has(id)).map(asset => changed.get(asset.id) ?? asset),
      ...now.assets.filter(({ id }) => !known.has(id)),
    ],
  }
}
