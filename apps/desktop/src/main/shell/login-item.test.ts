/*
 * Feeds the two functions that decide on a login item with registered items, choices and macOS
 * answers, and checks what they would have written. No login item is read or changed, since both
 * functions only compute a value.
 */
import { expect, test } from 'vitest'
import { loginItemToWrite, macLoginItemToWrite } from './login-item.ts'

/**
 * `same` has other letter case in its path and lacks `--hidden`, and still counts as equal: paths
 * compare in lower case, and arguments that start with a dash are left out.
 */
const wanted = { name: 'Vellora', path: 'C:\\Vellora\\vellora.exe', args: ['app', '--hidden'] }
const same = { ...wanted, path: 'c:\\vellora\\VELLORA.exe', args: ['app'], enabled: false }
const moved = { ...same, path: 'D:\\vellora.exe' }

test.each([
  ['there is none yet', [], {}, { enabled: true, openAtLogin: true }],
  ['it is right already', [same], {}, undefined],
  ['Vellora moved, and the person had switched it off', [moved], {}, { enabled: false, openAtLogin: true }],
  ['it was turned on just now', [same], { justChosen: true }, { enabled: true, openAtLogin: true }],
  ['it is not wanted', [same], { startWithWindows: false }, { enabled: false, openAtLogin: false }],
])('the login item when %s', (_, registered, choice, written) => {
  const item = loginItemToWrite(wanted, registered, { startWithWindows: true, justChosen: false, ...choice })
  // A row that expects `undefined` stays `undefined` here, so it checks that nothing is written.
  expect(item).toEqual(written && { ...wanted, ...written })
})

test.each([
  [undefined, true, true],
  ['not-found', true, true],
  ['requires-approval', true, undefined],
  ['requires-approval', false, false],
  ['not-registered', false, undefined],
] as const)('macOS that answers %s, with the item wanted %s, is told %s', (status, isWanted, written) => {
  expect(macLoginItemToWrite(status, isWanted)).toBe(written)
})
