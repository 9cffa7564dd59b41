import { expect, test } from 'vitest'
import { accessAtLeast, checkNewPage, hasHiddenCharacter, isPageColour, normalizeTimeZone } from './page.ts'

test.each([
  ['editor', 'viewer', true],
  ['editor', 'editor', true],
  ['editor', 'manager', false],
  ['owner', 'viewer', false],
  [undefined, 'viewer', false],
] as const)('the access %s reaches %s: %s', (held, needed, expected) => {
  expect(accessAtLeast(held, needed)).toBe(expected)
})

test('characters that do not show are found, but not the joiners and marks that names need', () => {
  const hidden = ['\t', '\n', '\u00AD', '\u200B', '\uFEFF', '\u2066', '\u{E0001}']
  expect(hidden.filter(character => !hasHiddenCharacter(`a${character}b`))).toEqual([])
  expect(hasHiddenCharacter('שלום\u200C\u200D\u200E\u200F\u061C 👩‍🍳')).toBe(false)
})

test.each([
  ['EUROPE/london', 'Europe/London'],
  [' America/Argentina/Ushuaia ', 'America/Argentina/Ushuaia'],
  ['utc', 'UTC'],
  ['Etc/UTC', 'UTC'],
  ['', undefined],
  ['GMT', undefined],
  ['etc/gmt+5', undefined],
  ['SystemV/EST5', undefined],
  ['+02:00', undefined],
  ['Europe/Atlantis', undefined],
  [`Europe/${'a'.repeat(58)}`, undefined],
  [7, undefined],
])('the time zone %s is kept as %s', (typed, expected) => {
  expect(normalizeTimeZone(typed)).toBe(expected)
})

test('a new Page is kept clean', () => {
  expect(
    checkNewPage({ name: ` ${'n'.repeat(60)} `, colour: ' #5B3FD9', timeZone: 'asia/jerusalem' }),
  ).toEqual({
    ok: true,
    value: { name: 'n'.repeat(60), colour: '#5b3fd9', timeZone: 'Asia/Jerusalem' },
  })
})

test.each([
  [{}, ['name required', 'colour required', 'timeZone required']],
  [
    { name: '  ', colour: '#5b3fd', timeZone: 'here' },
    ['name required', 'colour invalid', 'timeZone invalid'],
  ],
  [{ name: 'n'.repeat(61), colour: '5b3fd9', timeZone: 'UTC' }, ['name too_long', 'colour invalid']],
  [{ name: `two\nlines ${'n'.repeat(60)}`, colour: '#123456', timeZone: 'UTC' }, ['name characters']],
])('the new Page %j breaks %j', (typed, expected) => {
  const checked = checkNewPage(typed)
  expect(checked.ok ? [] : checked.problems.map(({ field, rule }) => `${field} ${rule}`)).toEqual(expected)
})

test('a colour counts in any letter case, but with nothing around it', () => {
  expect(['#5B3fD9', ' #5b3fd9', '#5b3fd9\n'].map(isPageColour)).toEqual([true, false, false])
})
