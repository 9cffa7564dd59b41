import { dayAt } from '../core/calendar-days.ts'

/**
 * The day for which a follower count stands; days change at midnight UTC for all Pages.
 * @kept For a service that stores daily counts; ours works them out.
 */
export function followerDay(moment: number): string {
  return dayAt(moment)
}
