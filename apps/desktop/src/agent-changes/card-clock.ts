import type { CardClock } from '@vellora/records/agent/changes/agent-change-frame.ts'
import { localTimeZone } from '../base/time-zone.ts'
import { HOME_CHANNELS } from '../home/window-calls.ts'
import type { PrepareContext } from './prepared-change.ts'

type PostClock = CardClock & {
  /** The free Slot that a Clip would get if it were approved now. */
  readonly clipAt?: string
}

/** What the cards about one Post say their times by. Home knows both the Page's clock and the next free Slot. */
export async function cardClock({ page, call }: PrepareContext, postId: string): Promise<PostClock> {
  const home = await call(HOME_CHANNELS.state)
  const { pages, posts } = home.phase === 'ready' ? home : { pages: [], posts: [] }
  const timeZone = localTimeZone()
  const clipAt = posts.find(({ id }) => id === postId)?.clipAt
  return {
    timeZone,
    pageTimeZone: pages.find(({ id }) => id === page.id)?.timeZone ?? timeZone,
    now: Date.now(),
    ...(clipAt !== undefined && { clipAt }),
  }
}
