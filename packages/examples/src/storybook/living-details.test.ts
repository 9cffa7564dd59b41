/*
 * Checks which living details a place adds, for given kinds and one set of rules with a least of 3
 * and a most of 4.
 */
import { expect, test } from 'vitest'
import { moreLife } from './living-details.ts'

const rules = {
  least: 3,
  most: 4,
  hints: [
    ['snow', ['winter']],
    ['leaves', ['wind']],
    ['steam', ['tea']],
    ['shimmer', ['lake']],
    ['mist', ['mist', 'grey']],
    ['fireflies', ['dusk']],
  ],
  indoor: ['kitchen'],
} as const
const dust = ['dust']

// "Windswept" matches the hint wind, but "forward" does not count as the indoor word ward. In the
// last case light is cut off by the most of 4, yet is not added again, because the sky details are
// compared with the uncut list.
test.each([
  ['A windswept hill under a grey sky', dust, ['dust', 'leaves', 'mist', 'clouds', 'light', 'birds']],
  ['a misty lake', dust, ['dust', 'shimmer', 'mist', 'clouds', 'light', 'birds']],
  ['a quiet kitchen at dusk', ['steam'], ['steam', 'dust']],
  ['two cafés in winter, tea on the table', dust, ['dust', 'steam']],
  ['a forward-looking town in winter', dust, ['dust', 'snow', 'clouds', 'light']],
  ['a field at dusk in winter', ['dust'], ['dust', 'snow', 'clouds', 'light']],
  ['a field', ['a', 'b', 'c', 'd', 'light'], ['a', 'b', 'c', 'd', 'clouds', 'birds']],
])('%s with %j has %j', (place, kinds, expected) => {
  const life = kinds.map(kind => ({ kind, where: 'here' }))
  expect(moreLife(life, place, rules).map(({ kind }) => kind)).toEqual(expected)
})
