import { addWords, spokenIn } from '@vellora/records/core/words.ts'
import { expect, test } from 'vitest'
import { platformErrorWords, statsSentenceWords, translateSentence } from './service-sentences.ts'
import { shownPlatformOf } from './stats-table.ts'
import { bestTimeCellWords, updatedAgoWords } from './stats-words.ts'

test.each([
  [-60, 'Updated just now'],
  [3599, 'Updated 59 min ago'],
  [3600, 'Updated 1 h ago'],
  [25 * 3600, 'Updated 1 day ago'],
])('%i seconds after an update: %s', (seconds, words) => {
  expect(updatedAgoWords(new Date(0).toISOString(), seconds * 1000)).toBe(words)
})

test("the service's sentences are translated whole or not at all", () => {
  addWords('he', { 'First one.': 'א.', 'Second one.': 'ב.' })
  expect(spokenIn('he', () => translateSentence('First one. Second one.'))).toBe('א. ב.')
  expect(spokenIn('he', () => translateSentence('First one. Third one.'))).toBe('First one. Third one.')
  expect(statsSentenceWords('1 Posts published')).toBe('1 Post published')
  addWords('he', { '{platformName} did not take this Post.': '{platformName}: לא.' })
  expect(spokenIn('he', () => platformErrorWords('Facebook did not take this Post.'))).toBe('Facebook: לא.')
  expect(spokenIn('he', () => platformErrorWords('(#100) Invalid parameter'))).toBe(
    '(#100) Invalid parameter',
  )
})

test('Stories are not asked of a platform that takes none', () => {
  expect(shownPlatformOf('tiktok', 'stories')).toBe('all')
  expect(shownPlatformOf('tiktok', 'feed')).toBe('tiktok')
})

test('a square says its rate, its rank and its Slots', () => {
  expect(
    bestTimeCellWords({ weekday: 3, hour: 9, posts: 3, rate: 0.086, level: 4, rank: 1, slots: ['A', 'B'] }),
  ).toBe('Thu 09:00: Engagement rate 8.6%, from 3 Posts. Best hour 1 of 3. A and B have Slots then.')
})
