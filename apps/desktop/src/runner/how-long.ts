/*
 * Words a duration in tenths of a second below a minute, and in whole seconds from there.
 */
import { counted } from '@vellora/records/core/counted.ts'

/** A duration in English words: "0.5 seconds", "1 minute 30 seconds". */
export function howLong(ms: number): string {
  const seconds = Math.round(ms / 100) / 10
  // Tests the rounded value: 59,960 ms becomes 60 and reads "1 minute".
  if (seconds < 60) return counted(seconds, 'second')
  const whole = Math.round(ms / 1000)
  const minutes = counted(Math.floor(whole / 60), 'minute')
  return whole % 60 === 0 ? minutes : `${minutes} ${counted(whole % 60, 'second')}`
}
