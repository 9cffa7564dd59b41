/*
 * Tests how prompt places are filled and how seconds are written as a clock time.
 */
import { expect, test } from 'vitest'
import { clockTime, fillPlaces } from './fill-places.ts'

test('only places are filled, and never those inside a value', () => {
  const prompt = 'For {page}: {song} as {"song": "..."}'
  expect(fillPlaces(prompt, { page: "{song} $& $'", song: 'Neon' })).toBe(
    `For {song} $& $': Neon as {"song": "..."}`,
  )
})

// `constructor` is a name that every plain object inherits, so a lookup that is not limited to own
// keys would find a value for it.
test.each(['mood', 'constructor'])('a prompt with the unknown place {%s} is refused', name => {
  expect(() => fillPlaces(`{page} {${name}}`, { page: '', song: '' })).toThrow(
    `has a prompt with a field {${name}} that this step does not fill (it fills {page}, {song}).`,
  )
})

// 59.97 is rounded to 600 tenths before minutes are split off, which gives 1:00.0 and not 0:60.0.
test.each([
  [5, '0:05.0'],
  [59.97, '1:00.0'],
  [75.3, '1:15.3'],
])('%s seconds are %s', (seconds, clock) => {
  expect(clockTime(seconds)).toBe(clock)
})
