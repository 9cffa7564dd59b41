import { expect, test } from 'vitest'
import { formatChangeWords, formatWithoutChannelWords } from './closed-format.ts'

const TO_REEL = 'So far this chat plans in the Format Picture. To change to Reel, choose it here.'

test.each([
  'make it reels instead',
  'Reels please',
  'Actually a reel would be nicer',
  'turn them into reels',
  'reels instead of pictures',
  'תעשה את זה ריל',
  'במקום זה רילס',
  'אני רוצה ריל',
])('"%s" asks a chat of Pictures for Reels', text => {
  expect(formatChangeWords(text, 'picture')).toBe(TO_REEL)
})

test.each([
  'Take the words from our reels',
  'make it a picture of bread',
  'Every day',
  'A carousel, no film',
  "I don't want reels",
  'אני לא רוצה ריל',
  'I want stories from our bakery as a carousel',
  'It tells a story about reels',
  'תמונות של לחם',
])('"%s" leaves a chat of Pictures as it is', text => {
  expect(formatChangeWords(text, 'picture')).toBeUndefined()
})

test('a wish for another Format that names none, or two, leaves the choice open', () => {
  const open = 'So far this chat plans in the Format Picture. To change it, choose another one here.'
  for (const text of ['Another Format', 'פורמט אחר', 'I want reels, actually stories']) {
    expect(formatChangeWords(text, 'picture')).toBe(open)
  }
})

test('a Format without a Channel is told with the platforms that take it', () => {
  expect(formatWithoutChannelWords('film', [{ platform: 'instagram' }])).toContain('YouTube and X')
  expect(formatWithoutChannelWords('film', [{ platform: 'instagram' }, { platform: 'x' }])).toBeUndefined()
})
