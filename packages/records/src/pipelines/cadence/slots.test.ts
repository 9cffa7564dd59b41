/*
 * Checks how Cadence rows become moments in UTC: over a year in zones with differing clock
 * changes, at the ends of months and windows, and for Channels with a time of their own. Small
 * builders make the rows and plans, with UTC as the Page's zone unless a test gives another. The
 * tests use fixed dates and pass the current time in, so their results do not depend on the day
 * they run.
 */
import { describe, expect, test } from 'vitest'
import { clockInZone, DAY_MS, midnightOf } from '../../core/calendar-days.ts'
import type { Cadence, CadenceRow } from './cadence.ts'
import { slotsNoLongerMade } from './slot-fill.ts'
import { instantOnClock, momentsBetween, nextChannelSlots, nextMoments, type SlotPlan } from './slots.ts'

const daily = (time: string): CadenceRow => ({ period: 'day', time, channelTimes: [] })
const monthly = (...days: number[]): CadenceRow => ({
  period: 'month',
  days,
  time: '12:00',
  channelTimes: [],
})

const planOf = (cadence: Cadence, more: Partial<SlotPlan> = {}): SlotPlan => ({
  pageTimeZone: 'UTC',
  cadence,
  channelIds: [],
  ...more,
})

const datesOf = (plan: SlotPlan, from: string, until: string) =>
  momentsBetween(plan, Date.parse(from), Date.parse(until)).map(({ date }) => date)

// Both halves of the earth, a shift of half an hour, and both sides of the date line.
const ZONES = [
  'Europe/Berlin',
  'America/New_York',
  'Asia/Jerusalem',
  'America/Santiago',
  'Australia/Lord_Howe',
  'Pacific/Auckland',
  'Pacific/Kiritimati',
  'Pacific/Pago_Pago',
]

describe.each(ZONES)('over a whole year in %s', zone => {
  test.each(['00:00', '02:30', '12:00', '23:59'])(
    'a daily Slot at %s is at that time, or just after a skipped one',
    time => {
      const plan = planOf([daily(time)], { pageTimeZone: zone })
      // The window is a year in UTC, so in a zone far from it the first or last Slot can bear a
      // date of the year before or after; the count is still 365.
      const moments = momentsBetween(plan, midnightOf('2025-01-01'), midnightOf('2026-01-01'))
      expect(moments.length).toBe(365)
      const offTime = moments.filter(({ at, date }) => {
        const clock = clockInZone(at, zone)
        return clock.time !== time || clock.day !== date
      })
      // Only the day on which the clock goes forward can lack the wished time, and these zones
      // have at most one such day in the year.
      expect(offTime.length).toBeLessThanOrEqual(1)
      for (const { at, date } of offTime) {
        // The minute before the Slot's wished time exists, the wished one does not: nothing else may move a Slot.
        const shown = clockInZone(at, zone)
        expect(shown.day).toBe(date)
        expect(shown.minutes).toBeGreaterThan(Number(time.slice(0, 2)) * 60 + Number(time.slice(3)))
        // Walks the whole day to show that the clock skipped the time, without relying on the code
        // under test for the Slot.
        expect(everyMinuteOf(date, zone)).not.toContain(time)
      }
      const gaps = moments
        .slice(1)
        .map(({ at }, place) => Date.parse(at) - Date.parse(moments[place]?.at ?? ''))
      // A clock change here shifts by an hour at most, so neighbouring Slots lie 23 to 25 hours
      // apart.
      expect(Math.min(...gaps)).toBeGreaterThanOrEqual(DAY_MS - 3_600_000)
      expect(Math.max(...gaps)).toBeLessThanOrEqual(DAY_MS + 3_600_000)
    },
  )
})

function everyMinuteOf(date: string, zone: string): readonly string[] {
  // Three days of minutes, begun a day early, hold the whole date in zones ahead of UTC and behind
  // it; the filter drops the rest.
  const start = midnightOf(date) - DAY_MS
  return Array.from({ length: 3 * 24 * 60 }, (_, minute) => clockInZone(start + minute * 60_000, zone))
    .filter(({ day }) => day === date)
    .map(({ time }) => time)
}

// Berlin goes from one hour ahead to two in March. The skipped 02:30 is reckoned with the old
// hour, giving 01:30 UTC, which the clock shows as 03:30. In October 02:30 fits both 00:30 and
// 01:30 UTC, and the earlier is taken.
test.each([
  ['skipped', '2025-03-30', '02:30', '2025-03-30T01:30:00.000Z'],
  ['before the change', '2025-03-30', '01:30', '2025-03-30T00:30:00.000Z'],
  ['shown twice', '2025-10-26', '02:30', '2025-10-26T00:30:00.000Z'],
])('in Berlin, a time %s', (_, day, time, expected) => {
  expect(instantOnClock('Europe/Berlin', day, time)).toBe(expected)
})

test('a day past the end of a month is its last day, once', () => {
  // In February 2024 both 30 and 31 fall to the 29th, yet the row covers that day only once.
  const plan = planOf([monthly(30, 31)])
  expect(datesOf(plan, '2024-02-01T00:00:00Z', '2024-05-01T00:00:00Z')).toEqual([
    '2024-02-29',
    '2024-03-30',
    '2024-03-31',
    '2024-04-30',
  ])
})

test('a window holds its start and not its end', () => {
  const plan = planOf([daily('12:00')])
  expect(datesOf(plan, '2025-05-01T12:00:00Z', '2025-05-03T12:00:00Z')).toEqual(['2025-05-01', '2025-05-02'])
  expect(datesOf(plan, '2025-05-01T12:00:00Z', '2025-05-01T12:00:00Z')).toEqual([])
})

test('rows at one time are two Slots in a window and one among the next', () => {
  // Both rows give the same instant. The window keeps them in row order, while the next Slots keep
  // only the lower row, so the second result is the next day.
  const plan = planOf([daily('12:00'), daily('12:00')])
  const noon = Date.parse('2025-05-01T12:00:00Z')
  expect(momentsBetween(plan, noon, noon + 1).map(({ row }) => row)).toEqual([0, 1])
  expect(nextMoments(plan, noon, 2).map(({ row, date }) => [row, date])).toEqual([
    [0, '2025-05-01'],
    [0, '2025-05-02'],
  ])
})

test('the next Slots stop at the end date, and come from rare rows too', () => {
  const from = Date.parse('2025-05-01T00:00:00Z')
  expect(nextMoments(planOf([daily('12:00')], { endsOn: '2025-05-01' }), from, 3)).toHaveLength(1)
  // The search starts on 2 May, after that month's Slot, and has to reach three months on to fill
  // the count.
  expect(nextMoments(planOf([monthly(1)]), from + DAY_MS, 3).map(({ date }) => date)).toEqual([
    '2025-06-01',
    '2025-07-01',
    '2025-08-01',
  ])
  // A count that is not whole gives no Slots; it is not rounded.
  expect(nextMoments(planOf([daily('12:00')]), from, 1.5)).toEqual([])
})

test('a Channel posts by its own time and clock', () => {
  // 'ig' has no entry and takes the row's noon in UTC; 'x' posts at 18:00 in New York, four hours
  // behind UTC in May, so at 22:00.
  const row: CadenceRow = {
    period: 'day',
    time: '12:00',
    channelTimes: [{ channelId: 'x', time: '18:00', timeZone: 'America/New_York' }],
  }
  const [slot] = nextChannelSlots(
    planOf([row], { channelIds: ['ig', 'x'] }),
    Date.parse('2025-05-01T00:00:00Z'),
    1,
  )
  expect(slot?.channels).toEqual([
    { channelId: 'ig', at: '2025-05-01T12:00:00.000Z', timeZone: 'UTC' },
    { channelId: 'x', at: '2025-05-01T22:00:00.000Z', timeZone: 'America/New_York' },
  ])
})

test('a new Cadence gives up only Slots ahead that it does not make', () => {
  // The first Slot is already past at 13:00 and is left alone, the second is still made at noon,
  // and only the one at 09:00 is given up.
  const postSlots = ['2025-05-01T12:00:00.000Z', '2025-05-02T12:00:00.000Z', '2025-05-03T09:00:00.000Z']
  const now = Date.parse('2025-05-01T13:00:00Z')
  expect(slotsNoLongerMade({ plan: planOf([daily('12:00')]), now, postSlots })).toEqual([postSlots[2]])
})
