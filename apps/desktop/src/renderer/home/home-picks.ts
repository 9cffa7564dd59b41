import { homeGoesOutAt } from '@vellora/records/posts/home/home-cards.ts'
import type { HomePostRow } from '@vellora/records/posts/home/home-rows.ts'
import { inHomeOrder } from '../logic/home.ts'

const NEXT_SLOTS = 6

export function nextSlotPosts(posts: readonly HomePostRow[], now: number): readonly HomePostRow[] {
  return inHomeOrder(posts)
    .filter(post => Date.parse(homeGoesOutAt(post)) > now)
    .slice(0, NEXT_SLOTS)
}
