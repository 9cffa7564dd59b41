import { fieldsOf, isRecord } from '@vellora/records/core/parsed.ts'
import { buildPostId } from '../../build/build-job.ts'
import { pipelineRecord } from './pipeline-record.ts'

/** Which clip each Post took, by the Post's id. */
export type TakenClips = ReadonlyMap<
  string,
  { readonly clipId: string; readonly at: string; readonly isTest: boolean }
>

/** What this Computer remembers of the clips that a Pipeline's Posts took. */
export function takenClipsRecord(folder: string, pageId: string, pipelineId: string) {
  const record = pipelineRecord(folder, pageId, pipelineId)

  return {
    read: async () => readTaken(await record.read(), buildPostId(pipelineId)),
    write: (taken: TakenClips) => record.write({ posts: Object.fromEntries(taken) }),
  }
}

/** An older Vellora did not note which Posts are tests; a Build's is known by its id. */
function readTaken(value: unknown, ofBuild: string): TakenClips {
  const { posts } = fieldsOf(value)
  const entries = isRecord(posts) ? Object.entries(posts) : []
  return new Map(
    entries.flatMap(([post, entry]) => {
      const { clipId, at, isTest } = fieldsOf(entry)
      const isRead = typeof clipId === 'string' && typeof at === 'string'
      return isRead ? [[post, { clipId, at, isTest: isTest === true || post === ofBuild }]] : []
    }),
  )
}
