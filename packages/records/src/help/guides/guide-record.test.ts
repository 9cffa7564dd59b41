import { expect, test } from 'vitest'
import { parseGuideRecord } from './guide-record.ts'

test('the guides that a person saw are kept once each, up to a hundred', () => {
  const ids = Array.from({ length: 120 }, (_, place) => `guide-${place}`)
  expect(parseGuideRecord({ seen: ['guide-0', 'g'.repeat(41), 7, ...ids] })).toEqual({
    seen: ids.slice(0, 100),
    showOnNewScreens: true,
  })
})
