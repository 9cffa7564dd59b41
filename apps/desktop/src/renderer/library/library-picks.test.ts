import { expect, test } from 'vitest'
import { keyCommand } from './library-keys.ts'
import { firstPick, updatePick } from './library-picks.ts'

test.each([
  ['ab', 'b', 'toggle', 'a', 'b', 'a'],
  ['ad', 'd', 'range', 'b', 'bcd', 'd'],
  ['ae', 'e', 'addRange', 'd', 'ade', 'e'],
  ['a', 'gone', 'range', 'c', 'c', 'c'],
] as const)(
  'the pick %s anchored on %s, with %s of %s, is %s anchored on %s',
  (keys, anchor, mode, key, picked, anchored) => {
    expect(updatePick({ keys: new Set(keys), anchor }, [...'abcde'], key, mode)).toEqual({
      keys: new Set(picked),
      anchor: anchored,
    })
  },
)

test('after Ctrl and a press on one Folder, Shift and a press picks from the open one', () => {
  const first = firstPick([...'abcde'], 'b', 'd', 'toggle')
  expect([...first.keys]).toEqual(['d'])
  expect([...updatePick(first, [...'abcde'], 'e', 'range').keys]).toEqual([...'bcde'])
})

test.each([
  [{ key: 'ש', code: 'KeyA', ctrlKey: true }, false, 'selectAll'],
  [{ key: 'c', code: 'KeyC', ctrlKey: true }, true, undefined],
  [{ key: 'c', code: 'KeyC', metaKey: true }, true, 'copy'],
  [{ key: 'Backspace', code: 'Backspace', metaKey: true }, true, 'remove'],
  [{ key: 'Backspace', code: 'Backspace', ctrlKey: true }, false, undefined],
  [{ key: 'Enter', code: 'Enter', altKey: true }, false, 'properties'],
])('%j (macOS: %s) is %s', (press, isMac, command) => {
  expect(keyCommand({ ctrlKey: false, metaKey: false, altKey: false, ...press }, isMac)).toBe(command)
})
