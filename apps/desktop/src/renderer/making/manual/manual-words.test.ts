import { expect, test } from 'vitest'
import { scheduledWords } from './manual-words.ts'

const [two, three] = ['2027-01-01T14:00:00.000Z', '2027-01-01T15:00:00.000Z']
const facebook = { platform: 'facebook', name: 'Hollow Bakery', at: two } as const
const instagram = { platform: 'instagram', name: 'hollow.bakery', at: three } as const

test.each([
  ['at one time', [facebook, { ...instagram, at: two }], / at 14:00 on Facebook and Instagram\. /],
  [
    'one later',
    [facebook, instagram, { ...instagram, name: 'second' }],
    / at 14:00 on Facebook, Instagram at 15:00\. /,
  ],
  ['only the later one connected', [instagram], / at 15:00 on Instagram\. /],
])('a Post that was just scheduled says when it goes out on each Channel: %s', (_, channels, words) => {
  const finish = {
    ...{ reading: false, unread: null, blocked: null, failedChecks: [], stamp: '' },
    ...{ channels, words: [] },
  }
  expect(scheduledWords({ goesOutAt: two, finish })).toMatch(words)
})
