/*
 * Checks date titles, week starts, short dates and last-seen words in English and Hebrew. Times
 * and zones are given outright, and spokenIn sets the language for a single call.
 */
import { HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { spokenIn } from '@vellora/records/core/words.ts'
import { expect, test } from 'vitest'
import { calendarRangeTitle, onlineAgoWords, shortDateInZone, weekOf } from './dates.ts'

// 8 March 2026 is a Sunday, so in English it closes the week that began on Monday 2 March.
test.each([
  ['day', '2026-03-05', 'Thursday 5 Mar'],
  ['month', '2026-03-05', 'March 2026'],
  ['week', '2026-03-08', '2 – 8 Mar 2026'],
  ['week', '2026-02-23', '23 Feb – 1 Mar 2026'],
  ['week', '2026-01-01', '29 Dec 2025 – 4 Jan 2026'],
] as const)('the %s of %s is titled %s', (view, day, title) => {
  expect(calendarRangeTitle(view, day)).toBe(title)
})

test('a Hebrew week begins on Sunday', () => {
  expect(spokenIn('he', () => weekOf('2026-03-08'))[0]).toBe('2026-03-08')
})

// 23:30 UTC is already 1 January in Athens, the current year, so no year is shown. An unknown zone
// gives the UTC date, and an unreadable time gives an empty string.
test.each([
  ['2025-12-31T23:30:00Z', 'Europe/Athens', '1 Jan'],
  ['2025-12-31T23:30:00Z', 'Nowhere/Town', '31 Dec 2025'],
  ['2026-09-02T10:00:00Z', 'UTC', '2 Sep'],
  ['soon', 'UTC', ''],
])('%s in %s is written "%s"', (time, zone, words) => {
  expect(shortDateInZone(time, Date.parse('2026-01-20T12:00:00Z'), zone)).toBe(words)
})

test('a Hebrew date says "in" before its month', () => {
  const time = '2026-03-05T10:00:00Z'
  expect(spokenIn('he', () => shortDateInZone(time, Date.parse(time), 'Asia/Jerusalem'))).toBe('5 במרץ')
  expect(spokenIn('he', () => calendarRangeTitle('day', '2026-03-05'))).toBe('יום חמישי 5 במרץ')
})

// Days go by the calendar: 30 hours before 03:00 on 12 March is 21:00 on 10 March, hence 2 days
// ago.
test.each([
  [2 * MINUTE_MS, 'Online now'],
  [59 * MINUTE_MS, 'Online 59 min ago'],
  [HOUR_MS, 'Online 1 h ago'],
  [25 * HOUR_MS, 'Online yesterday'],
  [30 * HOUR_MS, 'Online 2 days ago'],
  [240 * HOUR_MS, 'Online 2 Mar'],
])('a Computer last seen %i ms ago is "%s"', (age, words) => {
  const now = Date.parse('2026-03-12T03:00:00Z')
  expect(onlineAgoWords(new Date(now - age).toISOString(), now, 'UTC')).toBe(words)
})
