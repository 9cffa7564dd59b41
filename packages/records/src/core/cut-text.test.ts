import { expect, test } from 'vitest'
import { cpuMsOf } from '../fixtures/cpu-time.ts'
import { cutText } from './cut-text.ts'

test.each([
  ['First one. Second one is long', 15, 'First one.'],
  ['alpha beta gamma', 12, 'alpha beta.'],
  ['Hello, world and more', 8, 'Hello.'],
  ['Supercalifragilistic', 10, ''],
  ['Wait... what? Yes!', 14, 'Wait... what?'],
  ['Stop here.Next', 12, 'Stop.'],
  ['הוא אמר: \u2068Not today.\u2069 לא נגבה תשלום', 25, 'הוא אמר: \u2068Not today.\u2069'],
  ['one two', 7, 'one two'],
  ['one two', 0, ''],
])('"%s" cut to %i characters is "%s"', (text, most, expected) => {
  expect(cutText(text, most)).toBe(expected)
})

test('a tool that printed dots without end costs no time', () => {
  const cut = () => expect(cutText(`Failed. ${'.'.repeat(100_000)}x`, 100)).toBe('Failed.')
  expect(cpuMsOf(cut)).toBeLessThan(500)
})
