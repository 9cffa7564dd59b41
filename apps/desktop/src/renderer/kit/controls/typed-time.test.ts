import { expect, test } from 'vitest'
import { steppedTime, typedTime } from './typed-time.ts'

test.each([
  ['07:15', '07:15'],
  [' 8 ', '08:00'],
  ['8.30', '08:30'],
  ['830', '08:30'],
  ['2359', '23:59'],
  ['18:3', '18:30'],
  ['24:00', ''],
  ['12:60', ''],
  ['6pm', '18:00'],
  ['8:30 a.m.', '08:30'],
  ['12 AM', '00:00'],
  ['12.15 p', '12:15'],
  ['18 pm', ''],
  ['pm', ''],
  ['', ''],
])('"%s" is read as "%s"', (typed, time) => {
  expect(typedTime(typed)).toBe(time)
})

test('a step goes round at midnight', () => {
  expect([steppedTime('23:30', 60), steppedTime('00:00', -1)]).toEqual(['00:30', '23:59'])
})
