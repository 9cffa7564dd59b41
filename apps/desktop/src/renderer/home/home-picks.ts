import { homeGoesOutAt } from '@vellora/records/home/home-cards.ts'
import type { HomePostRow } from '@vellora/records/home/home-rows.ts'
import type { NotNowRecord } from '@vellora/records/people/not-now.ts'
import { waitsForFreeSlot } from '@vellora/records/post-sheet/changes/clip-slot.ts'
import { inHomeOrder } from '../logic/home.ts'
import { type HomeTip, homeTips, type TipsPage } from '../logic/home-tips.ts'

const NEXT_SLOTS = 6

export function nextSlotPosts(posts: readonly HomePostRow[], now: number): readonly HomePostRow[] {
  return inHomeOrder(posts)
    .filter(post => Date.parse(homeGoesOutAt(post)) > now && !waitsForFreeSlot(post))
    .slice(0, NEXT_SLOTS)
}

/** The first tip that is in none of the records of answers. */
export function pickHomeTip(lists: readonly TipsPage[], ...answers: readonly NotNowRecord[]): HomeTip | null {
  return (
    lists.flatMap(homeTips).find(tip => !answers.some(record => record[tip.pageId]?.includes(tip.key))) ??
    null
  )
}
