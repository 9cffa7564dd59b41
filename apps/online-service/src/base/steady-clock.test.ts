import { DAY_MS, HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { createSteadyClock } from './steady-clock.ts'

const START = Date.parse('2026-12-29T12:00:00Z')

function steadyClock({ atLeast = 0, runFor = HOUR_MS } = {}) {
  let [clock, running] = [START, runFor]
  const told: string[] = []
  const now = createSteadyClock({
    clock: () => clock,
    uptimeMs: () => running,
    atLeast,
    log: line => told.push(line),
  })
  return {
    told,
    set: (ms: number) => {
      clock += ms
    },
    /** What the clock says after this time, counted from the start. */
    after(ms: number) {
      clock += ms
      running += ms
      return now() - START
    },
  }
}

test('a clock that is a year ahead for a moment changes nothing', () => {
  const { set, after, told } = steadyClock()
  expect(after(MINUTE_MS)).toBe(MINUTE_MS)
  set(365 * DAY_MS)
  expect([after(1000), after(29 * MINUTE_MS)]).toEqual([MINUTE_MS + 1000, 30 * MINUTE_MS + 1000])
  set(-365 * DAY_MS)
  expect(after(1000)).toBe(30 * MINUTE_MS + 2000)
  expect(told).toEqual([expect.stringContaining('jumped ahead by 365 days')])
})

test('a jump that has lasted counts', () => {
  const { set, after } = steadyClock()
  set(3 * HOUR_MS)
  expect([after(0), after(29 * MINUTE_MS)]).toEqual([0, 29 * MINUTE_MS])
  expect(after(MINUTE_MS)).toBe(3 * HOUR_MS + 30 * MINUTE_MS)
})

test('sleep, small corrections, and a clock that goes back and forth again count at once', () => {
  const { set, after, told } = steadyClock()
  expect(after(3 * DAY_MS)).toBe(3 * DAY_MS)
  set(MINUTE_MS)
  expect(after(0)).toBe(3 * DAY_MS + MINUTE_MS)
  set(-2 * DAY_MS)
  expect(after(0)).toBe(DAY_MS + MINUTE_MS)
  set(2 * DAY_MS)
  expect(after(0)).toBe(3 * DAY_MS + MINUTE_MS)
  expect(told).toEqual([])
})

test('a clock that was behind what is stored is put right at once', () => {
  const { set, after } = steadyClock({ atLeast: START + DAY_MS })
  expect(after(0)).toBe(0)
  set(2 * DAY_MS)
  expect(after(0)).toBe(2 * DAY_MS)
})

test('a clock that is put right soon after the start of the computer counts at once, and later jumps do not', () => {
  const { set, after, told } = steadyClock({ runFor: MINUTE_MS })
  set(3 * HOUR_MS)
  expect(after(MINUTE_MS)).toBe(3 * HOUR_MS + MINUTE_MS)
  expect(told).toEqual([])
  after(10 * MINUTE_MS)
  set(DAY_MS)
  expect(after(0)).toBe(3 * HOUR_MS + 11 * MINUTE_MS)
})
