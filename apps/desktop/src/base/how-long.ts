/*
 * Words a duration by rounding first and choosing the unit afterwards, so 59,950 ms becomes "1
 * minute", never "60 seconds".
 */
import { t, tn } from '@vellora/records/core/words.ts'

/** A duration in English words: "0.5 seconds", "1 minute 30 seconds". */
export function howLong(ms: number): string {
  const seconds = Math.round(ms / 100) / 10
  if (seconds < 60) return tn(seconds, '{count} second', '{count} seconds')
  // Rounded from `ms` again: 61,450 ms gives 61, while rounding 61.5 would give 62.
  const whole = Math.round(ms / 1000)
  const minutes = tn(Math.floor(whole / 60), '{count} minute', '{count} minutes')
  if (whole % 60 === 0) return minutes
  return t('{minutes} {seconds}', { minutes, seconds: tn(whole % 60, '{count} second', '{count} seconds') })
}
