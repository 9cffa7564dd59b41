import { HEBREW } from '@vellora/hebrew/he.ts'
import { addWords, spokenIn } from '@vellora/records/core/words.ts'
import type { ManualFinishCard } from '@vellora/records/making/manual/manual-making-state.ts'
import { expect, test } from 'vitest'
import { scheduledWords } from './manual-words.ts'

const atHour = (hour: number) => new Date(2027, 0, 1, hour).toISOString()
const [two, three] = [atHour(14), atHour(15)]
const facebook = { platform: 'facebook', name: 'Hollow Bakery', at: two } as const
const instagram = { platform: 'instagram', name: 'hollow.bakery', at: three } as const

const scheduled = (channels: ManualFinishCard['channels']) =>
  scheduledWords({
    goesOutAt: two,
    finish: {
      reading: false,
      unread: null,
      blocked: null,
      failedChecks: [],
      aiMadeLabel: null,
      labels: [],
      stamp: '',
      channels,
      words: [],
    },
  })

test.each([
  ['at one time', [facebook, { ...instagram, at: two }], / at 14:00 on Facebook and Instagram\. /],
  [
    'one later',
    [facebook, instagram, { ...instagram, name: 'second' }],
    / at 14:00 on Facebook; Instagram at 15:00\. /,
  ],
  ['only the later one connected', [instagram], / at 15:00 on Instagram\. /],
])('a Post that was just scheduled says when it goes out on each Channel: %s', (_, channels, words) => {
  expect(scheduled(channels)).toMatch(words)
})

test('in Hebrew each Channel stands beside its own time', () => {
  addWords('he', HEBREW)
  expect(spokenIn('he', () => scheduled([facebook, instagram]))).toContain('Facebook;\u200F Instagram')
})
