import { expect, test } from 'vitest'
import { chatLinkAddress } from './chat-markdown.ts'

test.each([
  [' HTTPS://vellora.example/terms\n', 'https://vellora.example/terms'],
  ['http://a.example?x=1', 'http://a.example?x=1'],
  ['mailto:noa@vellora.example', 'mailto:noa@vellora.example'],
  ['mailto:noa@a.example@b.example', undefined],
  ['https://vellora.example@evil.example', undefined],
  ['https:///etc', undefined],
  ['https:\\\\evil.example', undefined],
  ['java\nscript:alert(1)', undefined],
  ['file:///etc/passwd', undefined],
  ['https://a.example/"><script>', undefined],
  ['', undefined],
])('the address %j opens as %j', (typed, opened) => {
  expect(chatLinkAddress(typed)).toBe(opened)
})

test('an address with a long gap in it is refused at once', () => {
  expect(chatLinkAddress(`https://a.example/${' '.repeat(200_000)}x`)).toBeUndefined()
})
