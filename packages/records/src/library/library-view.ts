import { fieldsOf, type ReadResult, typedText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { type PostCoverRef, readPostCoverRef } from '../posts/post-thumbnail.ts'
import type { LibraryAsset, LibraryFolder } from './library.ts'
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
}

/** All that the Library screen shows of a Page's Library. */
export function readLibraryView(body: unknown, pageId: string): ReadResult<LibraryView> {
  const contents = readLibraryContents(body, pageId)
  const pipelines = readLibraryPipelines(body)
  if (!contents.ok || !pipelines.ok) {
    const problems = [contents, pipelines].flatMap(read => (read.ok ? [] : read.problems))
    return { ok: false, problems }
  }
  const { assets } = fieldsOf(body)
  const given: readonly unknown[] = Array.isArray(assets) ? assets : []
  const room = readLibraryRoom(body)
  return {
    ok: true,
    value: {
      folders: contents.value.folders,
      assets: contents.value.assets.map((asset, place) => ({ ...asset, ...viewFields(given[place]) })),
      pipelines: pipelines.value,
      ...(room && { room }),
    },
  }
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
