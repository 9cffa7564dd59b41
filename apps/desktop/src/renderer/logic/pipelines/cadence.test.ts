import type { CadenceRow, Weekday } from '@vellora/records/pipelines/cadence/cadence.ts'
import { slotsUntilEnd } from '@vellora/records/pipelines/cadence/slots-a-month.ts'
import { expect, test } from 'vitest'
import {
  cadenceRowWords,
  plannedSlotRows,
  rowDaysWords,
  toggleCadenceDay,
  withChannelTime,
} from './cadence.ts'
import { xAllowanceFit, xAllowanceWarning, xPostsNeededAMonth } from './x-allowance.ts'

const times = { time: '08:00', channelTimes: [] }
const daily: CadenceRow = { period: 'day', ...times }
const weekly = (...days: Weekday[]): CadenceRow => ({ period: 'week', days, ...times })
const monthly = (...days: number[]): CadenceRow => ({ period: 'month', days, ...times })

test.each([
  [weekly('mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'), 'Every day at 08:00', 'every day'],
  [weekly('mon', 'tue', 'wed', 'fri'), 'Mon, Tue, Wed, Fri at 08:00', 'Mon to Wed and Fri'],
  [weekly('mon', 'sat', 'sun'), 'Mon, Sat, Sun at 08:00', 'Mon, Sat and Sun'],
  [{ ...weekly(), time: '' }, 'No days picked yet, at no time yet', null],
  [monthly(31, 1, 15), 'The 1st, 15th and 31st at 08:00', 'the 31st, 1st and 15th'],
  [monthly(2), 'The 2nd at 08:00', 'the 2nd'],
])('a row in words: %#', (row, title, days) => {
  expect([cadenceRowWords(row), rowDaysWords(row)]).toEqual([title, days])
})

test('a toggled day keeps the days in order, and a day of another period changes nothing', () => {
  expect(toggleCadenceDay(weekly('fri', 'mon'), 'wed')).toEqual(weekly('mon', 'wed', 'fri'))
  expect(toggleCadenceDay(monthly(2, 30), 10)).toEqual(monthly(2, 10, 30))
  expect(toggleCadenceDay(monthly(2, 30), 2)).toEqual(monthly(30))
  expect(toggleCadenceDay(weekly('mon'), 3)).toEqual(weekly('mon'))
})

test("a Channel's own time keeps its place until both its time and its zone are cleared", () => {
  const first = withChannelTime(daily, { channelId: 'a', time: '09:00', timeZone: 'Asia/Tokyo' })
  const both = withChannelTime(first, { channelId: 'b', time: '10:00' })
  const zoneOnly = withChannelTime(both, { channelId: 'a', time: null })
  const second = { channelId: 'b', time: '10:00', timeZone: null }
  expect(zoneOnly.channelTimes).toEqual([{ channelId: 'a', time: null, timeZone: 'Asia/Tokyo' }, second])
  expect(withChannelTime(zoneOnly, { channelId: 'a', timeZone: null }).channelTimes).toEqual([second])
})

test("planned Slots start after now, stop at the end day, and show each Channel's own clock across a change of the clocks", () => {
  const row = withChannelTime(daily, { channelId: 'a', time: '12:00', timeZone: 'America/New_York' })
  const channels = [
    { id: 'a', platform: 'x', name: 'one' },
    { id: 'b', platform: 'x', name: 'two' },
  ] as const
  const plan = { pageTimeZone: 'Europe/London', channels, cadence: [row], endsOn: '2026-03-29' }
  const slots = plannedSlotRows(plan, Date.parse('2026-03-27T08:00:00Z'))
  expect(slots.map(({ at, time }) => [at, time])).toEqual([
    ['2026-03-28T08:00:00.000Z', '08:00'],
    ['2026-03-29T07:00:00.000Z', '08:00'],
  ])
  expect(slots[1]?.channels).toMatchObject([
    { label: 'X · one', time: '12:00', note: 'New York' },
    { label: 'X · two', time: '08:00', note: null },
  ])
})

test('a saved Slot shows when its Post goes out, and one that was posted early stays empty', () => {
  const slots = (isEdited: boolean) =>
    plannedSlotRows(
      {
        pageTimeZone: 'UTC',
        channels: [
          { id: 'a', platform: 'x', name: '' },
          { id: 'b', platform: 'facebook', name: '' },
        ],
        cadence: [withChannelTime(daily, { channelId: 'b', time: '21:00' })],
        endsOn: null,
        posts: [
          { id: '1', state: 'published', slotAt: '2026-03-28T08:00:00.000Z' },
          {
            id: '2',
            state: 'scheduled',
            slotAt: '2026-03-29T08:00:00.000Z',
            channelTimes: [{ channelId: 'b', at: '2026-03-30T07:00:00.000Z' }],
          },
          // As an older service tells of it.
          { id: '3', state: 'scheduled', slotAt: '2026-03-30T08:00:00.000Z' },
        ],
        isEdited,
      },
      Date.parse('2026-03-27T09:00:00Z'),
    ).map(({ remark, channels }) => remark ?? channels.map(({ time, note }) => [time, note].join(' ')))
  expect(slots(false)).toEqual(['Posted early', ['08:00 ', '07:00 Mon 30 Mar'], ['08:00 ', '21:00 ']])
  expect(slots(true)).toEqual(['Posted early', ['08:00 ', '21:00 '], ['08:00 ', '21:00 ']])
})

test.each([
  ['no limit', ['x'], null, undefined],
  ['no X Channel', ['tiktok'], 0, undefined],
  ['exactly enough', ['x'], 30, undefined],
  ['too few', ['x'], 8, /needs 30 X posts.*after the 8th wait for the 1st of the next month\.$/],
  ['too few for one a week on two Channels', ['x', 'x'], 8, /Even one Slot a week needs 10 X posts/],
  ['none at all', ['x'], 0, /holds no X posts/],
] as const)('the X warning with %s', (_, platforms, ofAMonth, text) => {
  expect(xAllowanceWarning([daily], platforms, { ofAMonth })?.text).toEqual(
    text && expect.stringMatching(text),
  )
})

test('a Pipeline that ends soon needs no more X posts than it has Slots', () => {
  const plan = { pageTimeZone: 'UTC', channelIds: [], cadence: [daily], endsOn: '2026-03-29' }
  const left = slotsUntilEnd(plan, Date.parse('2026-03-20T12:00:00Z'))
  const needed = (ofAMonth: number) => xAllowanceWarning([daily], ['x'], { ofAMonth }, left)?.needed
  expect([8, 9].map(needed)).toEqual([9, undefined])
  expect(slotsUntilEnd(plan, Date.parse('2026-02-20T12:00:00Z'))).toBe(Infinity)
})

test('rows that share a day and a time need one X post for it, and are trimmed to rows that share none', () => {
  const rows = [weekly('mon', 'tue', 'wed'), weekly('mon', 'wed', 'fri'), monthly(1, 15)]
  expect(xPostsNeededAMonth([daily, ...rows], 1)).toBe(30)
  expect(xPostsNeededAMonth(rows.slice(0, 2), 2)).toBe(
    2 * xPostsNeededAMonth([weekly('mon', 'tue', 'wed', 'fri')], 1),
  )
  expect(xAllowanceFit(rows.slice(0, 2), 1, 10)?.cadence).toEqual([weekly('mon'), weekly('fri')])
})

test('trimming takes days from the fullest rows, drops only a tail, and uses as much of the allowance as it can', () => {
  expect(xAllowanceFit([daily], 1, 14)).toEqual({
    cadence: [weekly('mon', 'wed', 'fri')],
    needed: 13,
    text: 'X now posts 13 times a month: Mon, Wed and Fri (was every day).',
  })
  const atNine = (row: CadenceRow) => ({ ...row, time: '09:00' })
  const rows = [daily, weekly(), atNine(daily), atNine(monthly(1))]
  expect(xAllowanceFit(rows, 1, 6)?.cadence).toEqual([weekly('mon'), weekly()])
  expect(xAllowanceFit([weekly('mon', 'tue'), atNine(monthly(1, 2, 3, 4, 5, 6))], 1, 9)).toMatchObject({
    cadence: [weekly('mon'), atNine(monthly(1, 2, 4, 5))],
    needed: 9,
  })
  expect(xAllowanceFit([daily], 1, 4)).toBeNull()
})
