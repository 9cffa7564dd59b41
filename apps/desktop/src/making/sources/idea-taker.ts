import { readTakenIdea } from '@vellora/records/pipelines/pipeline-ideas.ts'
import { systemClock } from '../../base/clock.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls, sentSomethingElse } from '../../session/online-calls.ts'
import { MAKES_ITS_POSTS } from '../../session/version-path.ts'
import { askAgain, type Pause } from '../ask-again.ts'
import { type JobLog, logGoesWithout } from '../job-log.ts'

export type IdeaTakerDeps = SourceDependencies & { readonly log: JobLog; readonly pause?: Pause }

/** Takes the Pipeline's next idea for a Post. Without one, the step comes up with its own. */
export function ideaTaker({ log, pause = systemClock.wait, ...dependencies }: IdeaTakerDeps) {
  const online = onlineCalls(dependencies)

  async function takeIdea(pageId: string, postId: string): Promise<string | undefined> {
    const call = {
      method: 'PUT',
      path: `/pages/${pageId}/posts/${postId}/idea`,
      what: "take the Pipeline's next idea for this Post",
      forbidden: MAKES_ITS_POSTS,
    }
    return (await online.read(call, readTakenIdea, sentSomethingElse('the idea of this Post')))?.text
  }

  return async (pageId: string, postId: string, signal: AbortSignal): Promise<string | undefined> => {
    try {
      return await askAgain(() => takeIdea(pageId, postId), pause, signal)
    } catch (error) {
      logGoesWithout(
        log,
        "The Pipeline's Idea list could not be read, so the Idea step comes up with its own idea",
        error,
      )
      return undefined
    }
  }
}
