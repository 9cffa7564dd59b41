/*
 * Pins down how a typed demo sign-in is read and how secrets are taken out of a text. The two
 * functions are tested apart: one by its value or its full list of problems, the other by a table
 * in which a secret stands plain, escaped for JSON or encoded for an address or a form.
 */
import { expect, test } from 'vitest'
import { parseDemoSignIn } from './demo-sign-in.ts'
import { removeSecrets } from './remove-secrets.ts'

test('the user is trimmed and the password is kept as it was typed', () => {
  expect(parseDemoSignIn({ user: ' noa ', password: '   ' })).toEqual({
    ok: true,
    value: { user: 'noa', password: '   ' },
  })
})

test('each field tells what is wrong with it, the user first', () => {
  expect(parseDemoSignIn({ user: '  ', password: 'a\tb' })).toEqual({
    ok: false,
    problems: [
      "Type the demo sign-in's user: an email or a username.",
      'The password has a character that cannot be typed into a form.',
    ],
  })
  expect(parseDemoSignIn({ user: 'a'.repeat(201), password: '' })).toEqual({
    ok: false,
    problems: ['The user is over 200 characters.', "Type the demo sign-in's password."],
  })
})

// The order and the words of the secrets matter. 'anna' is listed before 'anna2024!', so replacing
// in list order would leave '2024!' in the text. 'move' is also inside '[removed]', so a second
// pass over text already replaced would break the marks.
test.each([
  [
    'the password holds the user',
    'typed anna2024! for anna',
    ['anna', 'anna2024!'],
    'typed [removed] for [removed]',
  ],
  ['the password is part of the mark', 'anna may move', ['anna', 'move'], '[removed] may [removed]'],
  ['JSON', String.raw`{"user":"a\"b\\c"}`, [String.raw`a"b\c`], '{"user":"[removed]"}'],
  ['an address', '?p=my%20pass!&q=1', ['my pass!'], '?p=[removed]&q=1'],
  ['a sent form', 'p=my+pass%21*&q=my+pass%21%2A', ['my pass!*'], 'p=[removed]&q=[removed]'],
  ['half a character', 'a\uD83Db', ['\uD83D'], 'a[removed]b'],
  ['nothing to remove', 'a text', ['', ''], 'a text'],
])('secrets leave a text: %s', (_, text, secrets, left) => {
  expect(removeSecrets(text, secrets)).toBe(left)
})
