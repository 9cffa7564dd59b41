import { expect, test } from 'vitest'
import {
  addDays,
  addMonths,
  CALENDAR_WINDOW_MAX_DAYS,
  checkCalendarWindow,
  clockInZone,
  DAY_MS,
  dayInNumbers,
  daysBetweenInZone,
  daysWindow,
  dayWords,
  isCalendarDay,
  midnightOf,
  readIsoTime,
  weekdayOf,
  weekdaysDrawn,
} from './calendar-days.ts'
import { spokenIn } from './words.ts'

test.each([
  ['2024-02-29', true],
  ['0050-01-01', true],
  ['2023-02-29', false],
  ['2024-00-10', false],
  ['2024-04-31', false],
  ['2024-1-05', false],
  ['2024-01-05T10:00', false],
  [undefined, false],
])('%s is a calendar day: %s', (text, expected) => {
  expect(isCalendarDay(text)).toBe(expected)
})

test('a text that is no day is refused by name', () => {
  expect(() => midnightOf('soon')).toThrow(new RangeError('"soon" is not a calendar day (YYYY-MM-DD).'))
})

test.each([
  ['2024-01-31', 1, '2024-02-29'],
  ['2024-03-31', -1, '2024-02-29'],
  ['2024-12-15', 1, '2025-01-15'],
  ['2024-01-15', -13, '2022-12-15'],
])('%s and %i months more is %s', (day, months, expected) => {
  expect(addMonths(day, months)).toBe(expected)
})

test('days are counted over the ends of months and years', () => {
  expect(addDays('2024-12-31', 1)).toBe('2025-01-01')
  expect(addDays('2024-02-28', 1)).toBe('2024-02-29')
  expect(weekdayOf('2024-01-01')).toBe(0)
})

test('a window of days reaches into every time zone', () => {
  expect(daysWindow('2024-03-10', '2024-03-16')).toEqual({
    from: '2024-03-09T10:00:00.000Z',
    until: '2024-03-17T12:00:00.000Z',
  })
})

test.each([
  ['2024-03-09T10:00:00Z', '2024-03-09T10:00:00.000Z'],
  ['2024-03-09T10:00:00.5Z', '2024-03-09T10:00:00.500Z'],
  ['2024-03-09T10:00:00+02:00', undefined],
  ['2024-03-09T10:00:00.1234Z', undefined],
  ['2024-03-09T24:00:00Z', undefined],
  ['2023-02-29T10:00:00Z', undefined],
  [1710000000, undefined],
])('the time %s is read as %s', (text, expected) => {
  expect(readIsoTime(text)).toBe(expected && Date.parse(expected))
})

test('a Calendar window is held to its ends, order and length', () => {
  const from = '2024-03-01T00:00:00.000Z'
  const after = (ms: number) => new Date(Date.parse(from) + ms).toISOString()
  const longest = CALENDAR_WINDOW_MAX_DAYS * DAY_MS
  const problemsOf = (first: unknown, last: unknown) => {
    const checked = checkCalendarWindow(first, last)
    return checked.ok ? [] : checked.problems.map(({ field, rule }) => `${field} ${rule}`)
  }
  expect(problemsOf(undefined, '')).toEqual(['from required', 'until required'])
  expect(problemsOf('soon', null)).toEqual(['from invalid', 'until required'])
  expect(problemsOf(from, from)).toEqual(['until backwards'])
  expect(problemsOf(from, after(longest))).toEqual([])
  expect(problemsOf(from, after(longest + 1))).toEqual(['until too_long'])
})

test.each([
  ['Europe/London', { day: '2024-03-31', minutes: 30, time: '00:30' }],
  ['Asia/Jerusalem', { day: '2024-03-31', minutes: 210, time: '03:30' }],
  ['America/New_York', { day: '2024-03-30', minutes: 1230, time: '20:30' }],
])('the clock of %s', (zone, expected) => {
  expect(clockInZone('2024-03-31T00:30:00Z', zone)).toEqual(expected)
})

test('midnights of a zone lie between two moments', () => {
  const [before, after] = ['2024-03-30T20:40:00Z', '2024-03-30T21:20:00Z']
  expect(daysBetweenInZone(before, after, 'Asia/Jerusalem')).toBe(1)
  expect(daysBetweenInZone(after, before, 'Asia/Jerusalem')).toBe(-1)
})

test('days are worded and weeks drawn as the language does', () => {
  expect(dayWords('2024-09-01')).toMatchObject({ weekday: 'Sun', month: 'Sep', date: 1, year: 2024 })
  expect(weekdaysDrawn()[0]).toBe(0)
  expect(dayInNumbers('2024-01-01')).toBeUndefined()
  spokenIn('he', () => {
    expect(dayWords('2024-09-01')).toMatchObject({ weekday: 'א׳', monthLong: 'ספטמבר' })
    expect(weekdaysDrawn()).toEqual([6, 0, 1, 2, 3, 4, 5])
    expect(dayInNumbers('2024-01-01')).toBe('יום שני ה-01.01')
  })
})
