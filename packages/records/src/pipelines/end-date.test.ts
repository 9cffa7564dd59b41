/*
 * Shows that a last day ends by the Page's own date, and that an answer's wrong fields are
 * reported together.
 */
import { expect, test } from 'vitest'
import { isPastEndDate, readEndDateChanged } from './end-date.ts'

test("the last day goes by on the Page's clock", () => {
  // This is 08:30 on 2 March in Tokyo, but still 18:30 on 1 March in New York.
  const now = Date.parse('2026-03-01T23:30:00Z')
  expect(isPastEndDate('2026-03-01', now, 'Asia/Tokyo')).toBe(true)
  expect(isPastEndDate('2026-03-01', now, 'America/New_York')).toBe(false)
  expect(isPastEndDate(null, now, 'Asia/Tokyo')).toBe(false)
})

test.each([
  [[], ['The answer is not an object.']],
  [{ state: 'live' }, ['The end date is not a day.']],
  [
    { endsOn: '2026-02-30', state: 'archived' },
    ['The end date is not a day.', 'The state is not one this app knows.'],
  ],
])('the answer %j has problems', (body, problems) => {
  expect(readEndDateChanged(body)).toEqual({ ok: false, problems })
})
