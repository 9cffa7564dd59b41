import { expect, test } from 'vitest'
import { captionHasCredit, withCredit } from '../../footage/clip/clip-credit.ts'
import { fitXText, xAgentCaption, xWeightedLength } from './x-caption.ts'

test.each([
  [`a https://example.com/${'x'.repeat(60)}`, 25],
  ['see example.com.', 28],
  ['(HTTPS://X.y/a)', 25],
  ['https://e.org/wiki/A_(b)', 23],
  ['me@example.com', 14],
  ['example.co.uk', 13],
  ['example.co.uk/a', 23],
  ['example.comedy', 14],
  ['hi 👨‍👩‍👧 שלום', 10],
  ['日本語', 6],
])('X counts %s as %d', (text, length) => {
  expect(xWeightedLength(text)).toBe(length)
})

test('links and emoji are never cut, and a text that fits stays as it is', () => {
  expect(fitXText('go example.com/a now', 20)).toBe('go')
  expect(fitXText('ab👨‍👩‍👧', 3)).toBe('ab')
  expect(fitXText('e\u0301 ', 2)).toBe('e\u0301 ')
  expect(fitXText('go see shop.comedy, folks', 15)).toBe('go see')
})

test('a text of any length is cut', () => {
  expect(fitXText(`${'a'.repeat(200_000)} example.com`, 3)).toBe('aaa')
})

test("an AI's X caption has no link, at most two hashtags, and ends with a word", () => {
  expect(xAgentCaption({ caption: 'https://example.com', hashtags: ['#a', 'b c', 'B C', 'd'] })).toBe(
    '#a #bc',
  )
  const long = xAgentCaption({ caption: 'words '.repeat(60), hashtags: ['a'] })
  expect(long).toMatch(/words\n\n#a$/)
  expect(xAgentCaption({ caption: 'Bake along with us. See #a at a.com.', hashtags: ['a'] })).toMatch(/#a$/)
  expect(xWeightedLength(long)).toBeLessThanOrEqual(280)
  const tagged = { caption: `${'We bake by hand. '.repeat(20)}\n\n#a #b`, hashtags: ['a', 'b'] }
  expect(xAgentCaption(tagged)).toMatch(/hand\.\n\n#a #b$/)
})

test.each([
  ['An empty chair is no fate. See how we help: a.com/b?c=1', 'An empty chair is no fate.'],
  ['Now! Fresh rolls until noon at www.hollow.com', 'Now! Fresh rolls until noon at hollow'],
  [
    'Our film is on https://hollow.com/watch?v=abc1. We made it for you.',
    'Our film is on hollow. We made it for you.',
  ],
  [
    'Order by 5 p.m. Friday at hollow.com. We bake until late at night.',
    'Order by 5 p.m. Friday at hollow. We bake until late at night.',
  ],
  [
    'The sale starts Friday: 20% off at hollow.com! Bring your friends.',
    'The sale starts Friday: 20% off at hollow! Bring your friends.',
  ],
  [
    'The rye is back, and there is plenty. Come and join us\n\na.com',
    'The rye is back, and there is plenty. Come and join us',
  ],
  ['hollow.com is live! Order your challah online.', 'hollow is live! Order your challah online.'],
  ['Notre pain est prêt ! Il est chaud', 'Notre pain est prêt ! Il est chaud'],
  ['New rolls! Come early. a.com', 'New rolls! Come early.'],
  ['Open until 9 p.m. Order at a.com', 'Open until 9 p.m.'],
  ['Baked this morning by Dan. Order at a.com', 'Baked this morning by Dan.'],
  [
    `${'A long one is kept. '.repeat(13)}The last costs 89 euros a month`,
    'A long one is kept. '.repeat(13).trim(),
  ],
])('of an X caption, %j becomes %j', (caption, posted) => {
  expect(xAgentCaption({ caption, hashtags: [] })).toBe(posted)
})

test.each([
  ["Noa's best", 'noa', true],
  ['Noah did it', 'Noa', false],
  ['Noah and Noa', 'Noa', true],
  ['של נועה', 'נוע', true],
])('the caption "%s" names %s: %s', (caption, creator, named) => {
  expect(captionHasCredit(caption, creator)).toBe(named)
})

test('on X the words make room for the Credit', () => {
  const credit = { creator: 'Noa', platform: 'twitch', channelUrl: 'https://www.twitch.tv/noa/' } as const
  expect(withCredit('Look ', credit, 'tiktok')).toBe('Look\n\n🎥 Noa on Twitch: twitch.tv/noa')
  const onX = withCredit('a'.repeat(300), credit, 'x')
  expect([xWeightedLength(onX), onX.endsWith('a\n\n🎥 Noa on Twitch')]).toEqual([280, true])
})
