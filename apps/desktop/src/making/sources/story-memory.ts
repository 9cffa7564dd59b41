import { readPastStories } from '@vellora/examples/storybook/past-stories.ts'
import { NO_MEMORY, type StoryMemory } from '@vellora/examples/storybook/story-memory.ts'
import { systemClock } from '../../base/clock.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls } from '../../session/online-calls.ts'
import { MAKES_ITS_POSTS } from '../../session/version-path.ts'
import { askAgain, type Pause } from '../ask-again.ts'

export type StoryMemoryDeps = SourceDependencies & { readonly pause?: Pause }

/** Reads what a Pipeline's past Posts were about; the step that remembers adds its own ideas. */
export function storyMemoryReader({ pause = systemClock.wait, ...dependencies }: StoryMemoryDeps) {
  const online = onlineCalls(dependencies)

  async function read(pageId: string, postId: string, last: number | undefined): Promise<StoryMemory> {
    const call = {
      method: 'GET',
      path: `/pages/${pageId}/posts/${postId}/story-memory${last === undefined ? '' : `?last=${last}`}`,
      what: "read what the Pipeline's past Posts were about",
      forbidden: MAKES_ITS_POSTS,
    }
    const unreadable = "what the Pipeline's past Posts were about"
    return { ...NO_MEMORY, ...(await online.parse(call, readPastStories, unreadable)) }
  }

  /** All of them, or only the last Posts: there may be hundreds. */
  return (pageId: string, postId: string, signal: AbortSignal, last?: number): Promise<StoryMemory> =>
    askAgain(() => read(pageId, postId, last), pause, signal)
}
