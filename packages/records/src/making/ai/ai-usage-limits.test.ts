/*
 * Checks how a tool's words about its usage limit become a reset time, and how that becomes the
 * time of the next try. `readResetTime` finds the time and `usageResumeAt` decides whether to
 * believe it and adds a margin. All cases share one fixed present, so that "next" has one right
 * answer.
 */
import { expect, test } from 'vitest'
import { DAY_MS } from '../../core/calendar-days.ts'
import { aiUsageRefusalText, readResetTime, usageResumeAt } from './ai-usage-limits.ts'

/** Wednesday 12 March 2025, 16:00 on this Computer. */
const NOW = march(12, 16)

/**
 * Months count from zero, so 2 is March. The time is local, as the reader takes clock times to be.
 */
function march(day: number, hour = 0, minute = 0): number {
  return new Date(2025, 2, day, hour, minute).getTime()
}

// Ten digits are seconds and thirteen are milliseconds; eleven are neither, so the words after
// them are read. At 16:00, 3pm means tomorrow, but "Mar 12 at 4pm" still means today, since its
// minute is not over. February 30 rolls over to 2 March, which has passed in 2025, so 2026 is
// taken.
test.each<[string, number | undefined]>([
  ['Claude AI usage limit reached|1735689600', Date.UTC(2025, 0, 1)],
  ['Claude AI usage limit reached|1735689600000', Date.UTC(2025, 0, 1)],
  ['Claude AI usage limit reached|17356896000, resets 5pm', march(12, 17)],
  ['resets 3pm (Europe/Berlin)', march(13, 15)],
  ['resets 5pm', march(12, 17)],
  ['resets 12am', march(13)],
  ['resets 12pm', march(13, 12)],
  ['resets 13pm', undefined],
  ['resets at 24:00', undefined],
  ['resets 17:30', march(12, 17, 30)],
  ['resets 15:59', march(13, 15, 59)],
  ['try again in 2 hours 30 minutes', march(12, 18, 30)],
  ['Try again after 1 day and 2 hrs.', march(13, 18)],
  ['try again in 1h 30m', march(12, 17, 30)],
  ['try again in 1h30m', undefined],
  ['retry in 0 minutes', undefined],
  ['retry in 30 seconds', undefined],
  ['resets Jan 5', new Date(2026, 0, 5).getTime()],
  ['resets Mar 12 at 4pm', march(12, 16)],
  ['resets Mar 12 at 3:59pm', new Date(2026, 2, 12, 15, 59).getTime()],
  ['resets Mar 12 at 5pm', march(12, 17)],
  ['resets Dec 25, 2024 at 3pm', new Date(2024, 11, 25, 15).getTime()],
  ['resets Feb 30', new Date(2026, 2, 2).getTime()],
  ['resets Monday 9am', march(17, 9)],
  ['resets Wednesday 5pm', march(12, 17)],
  ['resets Wednesday 3pm', march(19, 15)],
  ['resets Monday', undefined],
  ['Retry later. The limit resets at 9:00 PM', march(12, 21)],
  ['resetting in 5 minutes', undefined],
  [`resets ${'very '.repeat(16)}soon, at 9pm`, undefined],
  [`retry ${'very '.repeat(16)}soon, it resets at 9pm`, march(12, 21)],
  ['retry in 99999999999999999 days\nor it resets at 9pm', march(12, 21)],
])('%s', (words, resetsAt) => {
  expect(readResetTime(words, NOW)).toBe(resetsAt)
})

test('a limit that ends within the present minute is waited out for a minute, not for a day', () => {
  // At 16:00:40 the reset is read as 16:00:00, so the margin of a minute is counted from now.
  const now = NOW + 40_000
  expect(usageResumeAt(readResetTime('try again at 4:00 PM.', now), now)).toBe(now + 60_000)
})

// One millisecond past eight days, the reset is dropped and the step tries again after 30 minutes,
// as it does without a reset.
test.each([
  ['without a reset', undefined, march(12, 16, 30)],
  ['after a reset that has passed', march(1), march(12, 16, 1)],
  ['after a reset eight days away', NOW + 8 * DAY_MS, NOW + 8 * DAY_MS + 60_000],
  ['before a reset that is not believed', NOW + 8 * DAY_MS + 1, march(12, 16, 30)],
  ['after a reset that is no time', Number.NaN, march(12, 16, 30)],
])('a step tries again %s', (_, resetsAt, at) => {
  expect(usageResumeAt(resetsAt, NOW)).toBe(at)
})

test('a refused report says what became of the Post', () => {
  expect(aiUsageRefusalText('not_making', 'published')).toBe('This Post is already made.')
  const notHere = 'This Post is not being made on this computer, so it cannot wait for AI usage.'
  // `creating` has no words of its own, so the refusal's general text is used.
  expect(aiUsageRefusalText('not_making', 'creating')).toBe(notHere)
  expect(aiUsageRefusalText('not_making')).toBe(notHere)
})
