import { dayAt } from '../core/calendar-days.ts'

/** The day for which a follower count stands; days change at midnight UTC for all Pages. */
export function followerDay(moment: number): string {
  return dayAt(moment)
}
