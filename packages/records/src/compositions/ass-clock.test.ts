import { expect, test } from 'vitest'
import { assClock } from './ass-clock.ts'

test.each([
  [-1, '0:00:00.00'],
  [1.15, '0:00:01.15'],
  [3599.996, '0:59:59.99'],
  [3725.456, '1:02:05.45'],
])('%d seconds are written %s', (seconds, text) => {
  expect(assClock(seconds)).toBe(text)
})

test.each([24, 25, 30, 60])(
  'words that end with a scene of %i frames a second are gone on the next frame',
  fps => {
    const secondsOf = (clock: string) => Number(clock.slice(5))
    const late = Array.from({ length: 10 * fps }, (_, frame) => frame / fps).filter(
      (at, frame) => secondsOf(assClock(at)) > at || secondsOf(assClock(at)) <= (frame - 1) / fps,
    )
    expect(late).toEqual([])
  },
)
