import { expect, test } from 'vitest'
import { choiceName, fieldLabel, plainText } from './manual-card-text.ts'

test.each([
  ['key_words', 'Key words'],
  ['onScreenText', 'On screen text'],
  ['youtube_description', 'YouTube description'],
  ['constructor', 'Constructor'],
])('the key %s is called %s', (key, label) => {
  expect(fieldLabel(key)).toBe(label)
})

const atLevel5 = (inside: unknown) => ({ a: { a: { a: { a: { a: inside } } } } })
const lead = 'A:\n  A:\n    A:\n      A:\n'

test.each([
  [{ a: [1, 2], b: { c: null } }, 'A: 1, 2\nB:\n  C: None'],
  [['x', 'y\r\nz\n\nw'], '• x\n• y\n  z\n\n  w'],
  [['x'], 'x'],
  [{ y: 0.5850000000000001, x: 2 }, 'Y: 0.59\nX: 2'],
  [[], 'None'],
  [[true, false], 'Yes, No'],
  [[{ a: 1, b: 'x\ny' }, 2], '1. A: 1\n   B:\n     x\n     y\n2. 2'],
  [atLevel5(1), `${lead}        A: 1`],
  [
    atLevel5({ b: 1, c: {} }),
    `${lead}        A:\n          B: 1\n          C:\n            More detail than the card can show.`,
  ],
])('%j is shown in plain lines', (value, text) => {
  expect(plainText(value)).toBe(text)
})

test.each([
  ['ink_coral', 'Ink and coral'],
  ['own_choice', 'Own choice'],
  ['saying I love you first', 'saying I love you first'],
])('the chosen %s is called %s, also within a value', (chosen, name) => {
  expect(choiceName(chosen)).toBe(name)
  const schema = { items: { properties: { look: { enum: [chosen] }, words: {} } } }
  expect(plainText([{ look: chosen, words: 'salt' }], schema)).toBe(`1. Look: ${name}\n   Words: salt`)
})
