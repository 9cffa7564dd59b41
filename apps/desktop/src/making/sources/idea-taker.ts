import { readTakenIdea } from '@vellora/records/pipelines/pipeline-ideas.ts'
import { systemClock } from '../../base/clock.ts'
import { onlineAnswered } from '../../session/failure-sentences.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { onlineAsker, type SourceDependencies } from '../../session/online-asker.ts'
import { MAKES_ITS_POSTS } from '../../session/version-path.ts'
import { askAgain, type Pause } from '../ask-again.ts'
import { type JobLog, logGoesWithout } from '../job-log.ts'

export type IdeaTakerDeps = SourceDependencies & { readonly log: JobLog; readonly pause?: Pause }

/** Takes the Pipeline's next idea for a Post. Without one, the step comes up with its own. */
export function ideaTaker({ log, pause = systemClock.wait, ...dependencies }: IdeaTakerDeps) {
  const ask = onlineAsker(dependencies)

  async function takeIdea(pageId: string, postId: string): Promise<string | undefined> {
    const call = {
      method: 'PUT',
      path: `/pages/${pageId}/posts/${postId}/idea`,
      what: "take the Pipeline's next idea for this Post",
      forbidden: MAKES_ITS_POSTS,
    }
    const { status, body } = await ask(call)
    if (status !== 200) throw onlineAnswered(status, call.what)
    const idea = readTakenIdea(body)
    if (idea.ok) return idea.value?.text
    throw new LibraryCacheError(
      `The online service sent something that is not the idea of this Post: ${idea.problems[0]}`,
      true,
    )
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
