import { readPastStories } from '@vellora/examples/storybook/past-stories.ts'
import { NO_MEMORY, type StoryMemory } from '@vellora/examples/storybook/story-memory.ts'
import { systemClock } from '../../base/clock.ts'
import { onlineAnswered } from '../../session/failure-sentences.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { onlineAsker, type SourceDependencies } from '../../session/online-asker.ts'
import { MAKES_ITS_POSTS } from '../../session/version-path.ts'
import { askAgain, type Pause } from '../ask-again.ts'

export type StoryMemoryDeps = SourceDependencies & { readonly pause?: Pause }

/** Reads what a Pipeline's past Posts were about; the step that remembers adds its own ideas. */
export function storyMemoryReader({ pause = systemClock.wait, ...dependencies }: StoryMemoryDeps) {
  const ask = onlineAsker(dependencies)

  async function read(pageId: string, postId: string): Promise<StoryMemory> {
    const call = {
      method: 'GET',
      path: `/pages/${pageId}/posts/${postId}/story-memory`,
      what: "read what the Pipeline's past Posts were about",
      forbidden: MAKES_ITS_POSTS,
    }
    const { status, body } = await ask(call)
    if (status !== 200) throw onlineAnswered(status, call.what)
    const past = readPastStories(body)
    if (past) return { ...NO_MEMORY, ...past }
    throw new LibraryCacheError(
      "The online service sent something that is not what the Pipeline's past Posts were about.",
      true,
    )
  }

  return (pageId: string, postId: string, signal: AbortSignal): Promise<StoryMemory> =>
    askAgain(() => read(pageId, postId), pause, signal)
}
