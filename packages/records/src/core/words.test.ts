import { expect, test } from 'vitest'
import { addWords, fill, ordinalWords, spokenIn, t, tn } from './words.ts'

addWords('he', {
  'Hello {name}': 'שלום {name}',
  'Sent to {place}': 'נשלח ל{place}',
  'Moved by {who} to {place}': 'הועבר ל-{place}',
  'Make the {test}': { by: 'test', when: { Reel: 'הכינו את הריל' }, other: 'הכינו את {test}' },
  '{count} Posts': { one: 'פוסט אחד', two: 'שני פוסטים', other: '{count} פוסטים' },
  '{count} Pages': '{count} עמודים',
})

test('a text without a translation, or of another kind of entry, stays English', () => {
  spokenIn('he', () => {
    expect(t('Unknown {name}', { name: 'Noa' })).toBe('Unknown Noa')
    expect(t('constructor')).toBe('constructor')
    expect(t('{count} Posts', { count: 3 })).toBe('3 Posts')
  })
})

test('a translation may depend on a value', () => {
  spokenIn('he', () => {
    expect(t('Make the {test}', { test: 'Reel' })).toBe('הכינו את הריל')
    expect(t('Make the {test}', { test: 'Story' })).toBe('הכינו את Story')
    expect(t('Make the {test}', { test: 'toString' })).toBe('הכינו את toString')
  })
})

test('counted texts have forms for one, two and many', () => {
  const posts = (count: number) => tn(count, '{count} Post', '{count} Posts')
  expect([0, 1, 2].map(posts)).toEqual(['0 Posts', '1 Post', '2 Posts'])
  spokenIn('he', () => {
    expect([1, 2, 3].map(posts)).toEqual(['פוסט אחד', 'שני פוסטים', '3 פוסטים'])
    expect(tn(1, '{count} Page', '{count} Pages')).toBe('1 Page')
    expect(tn(2, '{count} Page', '{count} Pages')).toBe('2 עמודים')
  })
})

test.each([
  ['ל{place}', 'Instagram', 'ל-Instagram'],
  ['ל{place}', 'תל אביב', 'לתל אביב'],
  ['ל-{place}', 'תל אביב', 'לתל אביב'],
  ['ל-{place}', 'Instagram', 'ל-Instagram'],
  ['ל{place}', '\u2067תל אביב', 'ל\u2067תל אביב'],
  ['ל{place}', '״תל אביב״', 'ל״תל אביב״'],
  ['ל{place}', '״Noa״', 'ל-״Noa״'],
  ['ל{place}', '', 'ל'],
  ['של{place}', 'Noa', 'של-Noa'],
  ['הכול{place}', 'Noa', 'הכולNoa'],
  ['ל{other}', 'Noa', 'ל{other}'],
  ['{place}', '{place}', '{place}'],
])('the Hebrew text "%s" filled with "%s" reads "%s"', (text, place, expected) => {
  expect(spokenIn('he', () => fill(text, { place }))).toBe(expected)
})

test('the language before comes back, also after a failure', () => {
  expect(() =>
    spokenIn('he', () => {
      throw new Error('no')
    }),
  ).toThrow('no')
  expect(t('Hello {name}', { name: 'Noa' })).toBe('Hello Noa')
})

test('counts as places in an order', () => {
  expect([0, 1, 2, 3, 4, 11, 12, 13, 21, 22, 23, 101, 111].map(ordinalWords).join(' ')).toBe(
    '0th 1st 2nd 3rd 4th 11th 12th 13th 21st 22nd 23rd 101st 111th',
  )
})
