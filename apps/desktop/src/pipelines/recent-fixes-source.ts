/*
 * Asks the online service which faults were mended on a Pipeline's last Posts. The ids are checked
 * before a request is built, then the answer is parsed into a list of faults. A bad id and a
 * failed request both reach the caller as a rejected promise.
 */
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { type PostFaults, readPostFaults } from '@vellora/records/lessons/live-fix-lessons.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, PIPELINE_GONE } from '../session/online-calls.ts'
import { MAKES_ITS_POSTS } from '../session/version-path.ts'

export type RecentFixesSource = {
  /** The faults that were mended on a Pipeline's last Posts, without the Post that is being made. */
  readonly read: (pageId: string, pipelineId: string, exceptPostId?: string) => Promise<readonly PostFaults[]>
}

export function onlineRecentFixes(dependencies: SourceDependencies): RecentFixesSource {
  const online = onlineCalls(dependencies)
  return {
    async read(pageId, pipelineId, exceptPostId) {
      // A missing exceptPostId is replaced by the Page's id, which is checked anyway, so leaving
      // it out cannot fail the test.
      if (![pageId, pipelineId, exceptPostId ?? pageId].every(isRecordId)) {
        throw new LibraryCacheError(
          'The Pipeline has an id the online service would not take, so Vellora cannot see what it fixed on its last Posts.',
          false,
        )
      }
      // The query is left off entirely when no Post is to be excepted.
      const query = exceptPostId === undefined ? '' : `?except=${exceptPostId}`
      const call = {
        method: 'GET',
        path: `/pages/${pageId}/pipelines/${pipelineId}/recent-fixes${query}`,
        what: "see what Vellora fixed on this Pipeline's last Posts",
        forbidden: MAKES_ITS_POSTS,
        refusals: { 404: PIPELINE_GONE },
      }
      return online.parse(call, readPostFaults, "what Vellora fixed on the Pipeline's last Posts")
    },
  }
}
