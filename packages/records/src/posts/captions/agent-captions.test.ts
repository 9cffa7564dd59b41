import { expect, test } from 'vitest'
import { readAgentCaptions } from './agent-captions.ts'

test('captions for single platforms are kept with as many hashtags as each takes', () => {
  const hashtags = ['#a', 'b c', '#A', 'd', '']
  const captions = { youtube: 3, x: { caption: ' Hi ', hashtags }, tiktok: { caption: ' ', hashtags: null } }
  expect(readAgentCaptions(captions)).toEqual({
    ok: true,
    value: { x: { caption: 'Hi', hashtags: ['a', 'bc'] } },
  })
  expect(readAgentCaptions({ instagram: 'Hi', tiktok: { caption: '', hashtags: [1] } })).toEqual({
    ok: false,
    problems: [
      'The Instagram caption is not a caption with hashtags.',
      'The TikTok hashtags are not a list of text.',
    ],
  })
})
