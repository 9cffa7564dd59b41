/*
 * Checks the two places where outside words enter the phone's markup or labels: a Story's account,
 * which must come out escaped, and a Reel's header.
 */
import { expect, test } from 'vitest'
import { phoneReelHeader, storyTopHtml } from './phone-pieces.ts'

test("an account's name cannot add markup to a Story's top", () => {
  const html = storyTopHtml('instagram', `<img src='x'> & "co"`, '<I')
  expect(html).toContain('&lt;img src=&#39;x&#39;&gt; &amp; &quot;co&quot;')
  expect(html).not.toMatch(/<img|<I/)
})

// YouTube's caption is trimmed and becomes the title; on Instagram the edited caption wins over
// the first one.
test.each([
  ['youtube', { top: null, name: 'A title', text: 'bakery · Subscribe' }],
  ['instagram', { top: 'Reels', name: 'bakery', text: 'Edited' }],
] as const)('a Reel on %s shows the words that go out there', (platform, look) => {
  const version = {
    captions: { youtube: ' A title ', instagram: 'Made' },
    editedCaptions: { instagram: 'Edited' },
  }
  expect(phoneReelHeader({ platform, name: 'bakery' }, version)).toMatchObject(look)
})
