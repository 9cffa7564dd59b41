import { DAY_MS, HOUR_MS } from '../core/calendar-days.ts'

/** How long some platforms still correct a Post's numbers. */
export const STILL_COUNTING_MS = 3 * DAY_MS
/** A Story is gone after a day, so its last numbers are read before. */
const STORY_COUNTING_MS = 22 * HOUR_MS

export function isStillCounting(publishedAt: string, now: number, isStory: boolean): boolean {
  return now - Date.parse(publishedAt) < (isStory ? STORY_COUNTING_MS : STILL_COUNTING_MS)
}
