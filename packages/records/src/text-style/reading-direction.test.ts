import { expect, test } from 'vitest'
import { lyricDirection } from './reading-direction.ts'

test.each([
  ['אני שר Hello world שוב', 'rtl'],
  ['Hello עולם world שוב', 'ltr'],
  ['שוב Hello', 'rtl'],
  ['"שלום!"', 'rtl'],
  ['123 - !', 'ltr'],
  ['', 'ltr'],
])('%j reads %s', (text, direction) => {
  expect(lyricDirection(text)).toBe(direction)
})
