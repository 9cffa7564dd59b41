/*
 * Asks the online service how long the steps of a Pipeline's earlier Posts worked, and learns from
 * the answer the times that a Post's time left is worked out from. The read throws on a bad id or
 * a refused request. The function around it turns such trouble into one log line and an empty
 * result, so a missing estimate does not stop a Post. The guarded log at the end also serves the
 * code that carries a Post on.
 */
import { isRecordId } from '@vellora/records/core/record-id.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import {
  type LearnedStepTimes,
  learnStepTimes,
  type PastPost,
  readPastPosts,
} from '@vellora/records/making/step-times.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls } from '../../session/online-calls.ts'
import { mayReadLater } from '../../session/unreadable-answer.ts'
import { MAKES_ITS_POSTS } from '../../session/version-path.ts'

/** How long the steps of a Pipeline's last Posts worked. */
export type PastStepTimesSource = {
  /**
   * `exceptPostId` leaves one Post out of the answer; without it no Post is left out.
   */
  readonly read: (pageId: string, pipelineId: string, exceptPostId?: string) => Promise<readonly PastPost[]>
}

const WHAT = 'learn how long the steps of this Pipeline take'

export function onlinePastStepTimes(dependencies: SourceDependencies): PastStepTimesSource {
  const online = onlineCalls(dependencies)

  return {
    async read(pageId, pipelineId, exceptPostId) {
      // The ids go into the path and the query as they are, so a malformed one is refused here,
      // before a request is made.
      const ids = [pageId, pipelineId, ...(exceptPostId === undefined ? [] : [exceptPostId])]
      if (!ids.every(isRecordId)) {
        throw new LibraryCacheError(
          'The Pipeline has an id the online service would not take, so Vellora cannot learn how long its steps take.',
          false,
        )
      }
      const query = exceptPostId === undefined ? '' : `?except=${exceptPostId}`
      const path = `/pages/${pageId}/pipelines/${pipelineId}/step-times${query}`
      const refusals = {
        404: 'The Pipeline is not there any more, so Vellora cannot learn how long its steps take.',
      }
      return online.read(
        { method: 'GET', path, what: WHAT, forbidden: MAKES_ITS_POSTS, refusals },
        body => readPastPosts(body, pipelineId),
        mayReadLater("how long the Pipeline's steps took"),
      )
    },
  }
}

/** What a Post's time left is worked out from; empty when it cannot be read. Never throws. */
export async function learnedStepTimesFor(
  source: PastStepTimesSource,
  { pageId, pipelineId, postId }: Pick<MakingPost, 'pageId' | 'pipelineId' | 'postId'>,
  log: (line: string) => void,
): Promise<LearnedStepTimes> {
  try {
    // The Post in the making is passed as the exception, so its own unfinished steps do not count
    // as past times.
    return learnStepTimes(await source.read(pageId, pipelineId, postId))
  } catch (error) {
    const why = describeFailure(error)
    logSafely(
      log,
      `Post ${postId}: the times of the Pipeline's last Posts could not be read, so the time left is not learned (${why}).`,
    )
    return []
  }
}

/** Writes to a log that may fail: no Post waits for it. */
export function logSafely(log: (line: string) => void, line: string): void {
  // The callers log from inside their own error handling, where a throwing log would replace the
  // result they fall back to.
  try {
    log(line)
  } catch {
    // There is nowhere left to report it.
  }
}
