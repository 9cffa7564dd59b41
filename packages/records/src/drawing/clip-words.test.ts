import { expect, test } from 'vitest'
import { captionHasCredit } from '../footage/clip/clip-credit.ts'
import { xAgentCaption } from '../posts/captions/x-caption.ts'
import { creditedOnX, creditedWords } from './clip-words.ts'

const credit = { creator: 'Mira', platform: 'twitch', channelUrl: 'https://www.stream.example/mira' } as const

test('a caption too long for X loses its last words, never the credit', () => {
  const credited = creditedOnX({ caption: 'What a jump. '.repeat(40), hashtags: ['gaming', 'fail'] }, credit)
  expect(xAgentCaption(credited)).toMatch(/^What a jump\..{200,}\n\n🎥 Mira on Twitch\n\n#gaming #fail$/u)
})

test('a Creator whose name is a web address, too, is named on X without a link', () => {
  const named = { ...credit, creator: 'noa.tv' }
  const posted = xAgentCaption(creditedOnX({ caption: 'What a jump', hashtags: [] }, named))
  expect(posted).toBe('What a jump\n\n🎥 noa tv on Twitch')
  expect(captionHasCredit(posted, named.creator)).toBe(true)
})

test('every caption is credited in its platform’s form, also one that names the Creator, and once', () => {
  const captions = {
    instagram: { caption: 'A miracle', hashtags: ['wow'] },
    facebook: { caption: 'Only Mira could', hashtags: [] },
  }
  const words = { title: 'Jump', caption: '', hashtags: [], description: ' Up. ', captions }
  expect(creditedWords(words, credit)).toEqual({
    ...words,
    caption: '🎥 Mira on Twitch',
    description: 'Up.\n\n🎥 Mira on Twitch: https://www.stream.example/mira',
    captions: {
      ...captions,
      instagram: { caption: 'A miracle\n\n🎥 Mira on Twitch: stream.example/mira', hashtags: ['wow'] },
      facebook: {
        caption: 'Only Mira could\n\n🎥 Mira on Twitch: https://www.stream.example/mira',
        hashtags: [],
      },
    },
  })
  const credited = creditedWords(words, credit)
  expect(creditedWords(credited, credit)).toEqual(credited)
})
