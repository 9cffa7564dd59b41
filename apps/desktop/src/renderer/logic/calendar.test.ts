import type { CalendarEntry } from '@vellora/records/calendar/calendar.ts'
import { expect, test } from 'vitest'
import { calendarColumns, placedEntry, viewDays } from './calendar.ts'
import {
  calendarDropDecision,
  channelTimeAfterMove,
  type DropTarget,
  movedPostWords,
} from './calendar-moves.ts'
import { hourAtHeight, timeGridLayout } from './time-grid.ts'

// Berlin's clocks go forward in the night to 29 March 2026.
const zone = 'Europe/Berlin'
const now = Date.parse('2026-03-27T08:00:00.000Z')
const at = '2026-03-28T08:40:00.000Z'
const entry: CalendarEntry = {
  key: 'post:1',
  kind: 'post',
  postId: '1',
  pageId: 'bakery',
  pipelineId: 'daily',
  title: 'Daily',
  state: 'scheduled',
  at,
  platforms: [
    { platform: 'instagram', at },
    { platform: 'tiktok', at: '2026-03-28T23:30:00.000Z' },
  ],
}
const placed = placedEntry(entry, at, zone)
const OPEN = '2026-03-30T12:00:00.000Z'
const moveTo = (time: string) => ({ kind: 'move', move: { at: time, platform: null } })

test.each<[string, DropTarget, unknown]>([
  ['keeps its minutes in another hour', { day: '2026-03-28', hour: 14 }, moveTo('2026-03-28T13:40:00.000Z')],
  [
    'keeps its clock time across a change of the clocks',
    { day: '2026-03-30' },
    moveTo('2026-03-30T07:40:00.000Z'),
  ],
  [
    'comes an hour later in the hour that is skipped',
    { day: '2026-03-29', hour: 2 },
    moveTo('2026-03-29T01:40:00.000Z'),
  ],
  ['stays in its own hour', { day: '2026-03-28', hour: 9 }, { kind: 'nothing' }],
  ['does not go into the past', { day: '2026-03-27', hour: 8 }, { kind: 'past' }],
  ['does not leave its column', { day: '2026-03-28', hour: 14, column: 'garden' }, { kind: 'column' }],
])('a dropped Post %s', (_, target, decision) => {
  expect(calendarDropDecision({ placed, column: 'bakery' }, target, now, zone)).toEqual(decision)
})

test.each<[string, DropTarget, string, true | undefined]>([
  ['on its tile', { day: '2026-03-30', hour: 14, slot: OPEN }, OPEN, true],
  ["on another Pipeline's", { day: '2026-03-30', hour: 14, slot: at }, '2026-03-30T12:40:00.000Z', undefined],
  ['beside it', { day: '2026-03-30', hour: 14 }, '2026-03-30T12:40:00.000Z', undefined],
  ['on its day of a month', { day: '2026-03-30' }, '2026-03-30T07:40:00.000Z', undefined],
  ['on the day of one at its own time', { day: '2026-03-31' }, '2026-03-31T07:40:00.000Z', true],
])('a Post keeps its minutes but on the tile of an open Slot: %s', (_, target, time, fillsSlot) => {
  const open = [OPEN, '2026-03-31T07:40:00.000Z']
  const decision = calendarDropDecision({ placed }, target, now, zone, open)
  expect(decision).toEqual({ kind: 'move', move: { at: time, platform: null, fillsSlot } })
})

test('one platform moves alone only when the Post has others', () => {
  const drop = (platforms: CalendarEntry['platforms']) =>
    calendarDropDecision(
      { placed: { ...placed, entry: { ...entry, platforms } }, platform: 'instagram' },
      { day: placed.day, hour: 14 },
      now,
      zone,
    )
  expect(drop(entry.platforms)).toMatchObject({ move: { platform: 'instagram' } })
  expect(drop(entry.platforms.slice(0, 1))).toMatchObject({ move: { platform: null } })
})

test('a move of a scheduled Post says that it stays approved, and when it goes out elsewhere', () => {
  expect(movedPostWords(entry, { at, platform: null }, now, zone)).toBe(
    'Moved "Daily" to Tomorrow 09:40. The Pipeline\'s Slots don\'t change. It goes out on TikTok Sun 29 Mar 00:30. It stays approved.',
  )
})

test.each([
  ["goes with its Post from that one's time", at, '2026-03-30T14:00:00.000Z', '2026-03-30T14:00:00.000Z'],
  [
    'keeps its own on the clock',
    '2026-03-28T19:17:00.000Z',
    '2026-03-30T07:40:00.000Z',
    '2026-03-30T18:17:00.000Z',
  ],
  [
    'loses one that would have passed',
    '2026-03-28T07:00:00.000Z',
    '2026-03-27T08:40:00.000Z',
    '2026-03-27T08:40:00.000Z',
  ],
])('a Channel whose Post is moved %s', (_, own, to, expected) => {
  expect(channelTimeAfterMove(own, { from: at, to }, now, zone)).toBe(expected)
})

test.each([
  ['2026-03-28', [entry], ['instagram 09:40']],
  ['2026-03-29', [entry], ['tiktok 00:30']],
  ['2026-03-28', [{ ...entry, platforms: [] }], ['no-channel 09:40']],
  ['2026-03-28', [], ['no-channel ']],
])(
  "grouped by platform, %s shows each Channel at its own time on the screen's clock",
  (day, entries, shown) => {
    const columns = calendarColumns({
      entries,
      day,
      grouping: 'platform',
      pages: [],
      platforms: [],
      timeZone: zone,
    })
    expect(columns.map(column => `${column.key} ${column.placed.map(each => each.time)}`)).toEqual(shown)
  },
)

test('a month is drawn in whole weeks', () => {
  const days = viewDays('month', '2026-03-31')
  expect([days[0], days.at(-1), days.length]).toEqual(['2026-02-23', '2026-04-05', 42])
})

test('blocks of one hour stack, and their hour grows in every column', () => {
  const block = (minutes: number) => ({ minutes, height: 48 })
  const layout = timeGridLayout(
    [
      [block(545), block(540)],
      [block(540), block(660)],
    ],
    40,
  )
  expect(layout.tops).toEqual([
    [414, 362],
    [362, 506],
  ])
  expect(layout.hours.slice(8, 12)).toEqual([40, 104, 40, 40])
  expect([-5, 463, 464, 9999].map(y => hourAtHeight(layout, y))).toEqual([0, 9, 10, 23])
})
