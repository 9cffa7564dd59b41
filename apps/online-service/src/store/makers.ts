import { POSTS_LET_GO_ON_REMOVAL } from '@vellora/records/people/roster-change.ts'
import type { Service } from '../frame/service-context.ts'
import { movePost } from './post-moves.ts'
import { type Making, type Post, posts } from './posts.ts'
import { computers } from './sessions.ts'

/** Without a heartbeat for this long a Computer counts as offline. */
const OFFLINE_AFTER_MS = 3 * 60_000

/** How a making begins. */
export const FRESH_MAKING: Making = { work: { kind: 'make' }, costExtras: {}, costOks: 0, stepRetries: 0 }

export function isOffline({ store, now }: Service, computerId: string | null): boolean {
  const seenAt = computerId === null ? undefined : store.find(computers, { id: computerId })?.lastSeenAt
  return !seenAt || now() - Date.parse(seenAt) > OFFLINE_AFTER_MS
}

/** Gives a Post back. What its steps left online stays, for whoever picks it up next. */
export function letGo(service: Service, post: Post, by?: string): Post {
  return movePost(
    service,
    post,
    'unclaimed',
    { makerId: null, computerId: null, pickedUpAt: null, making: null },
    by,
  )
}

/** Lets go of all that a person makes for a Page; answers how many Posts that were. */
export function letGoAll(service: Service, pageId: string, personId: string): number {
  const theirs = service.store
    .list(posts, { pageId, makerId: personId })
    .filter(({ state }) => POSTS_LET_GO_ON_REMOVAL.includes(state))
  for (const post of theirs) letGo(service, post)
  return theirs.length
}
