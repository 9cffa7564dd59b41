/*
 * Checks which write a Start menu shortcut needs, and that registration goes on after a failure.
 * The table lays small changes over one wanted and one found shortcut, so each row differs from a
 * correct one in a single respect. The last test runs the whole registration with calls that fail
 * at both steps.
 */
import { expect, test } from 'vitest'
import type { Shortcut } from '../../runtime/runtime.ts'
import { runtimeRecord } from '../fixtures/runtime-record.ts'
import { registerWithWindows, shortcutToWrite } from './windows-registration.ts'

const wanted = {
  path: 'C:\\Start\\Vellora.lnk',
  target: 'C:\\Vellora\\vellora.exe',
  applicationId: 'id',
  toastActivator: '{A}',
  replacesOthers: false,
}
/**
 * Differs from `wanted` only in letter case and a redundant `.\`, so the row "right" fails if
 * either starts to count as a difference.
 */
const right = { target: 'c:\\Vellora\\.\\VELLORA.exe', applicationId: 'ID', toastActivator: '{a}' }

// The columns are the shortcut found, the changes to the wanted one, and the expected write.
// Changed arguments need "create", because an "update" does not write arguments.
test.each([
  ['missing', undefined, {}, 'create'],
  ['right', right, {}, undefined],
  ['with an old class id', { ...right, toastActivator: '{B}' }, {}, 'update'],
  ['of another copy', { ...right, target: 'D:\\vellora.exe' }, {}, undefined],
  ['of another checkout', { ...right, target: 'D:\\node.exe' }, { replacesOthers: true }, 'create'],
  ['with other arguments', { ...right, args: 'old' }, { args: 'new' }, 'create'],
])('a Start menu shortcut %s', (_, found, more, written) => {
  expect(shortcutToWrite({ ...wanted, ...more }, found)).toBe(written)
})

test('a registration that fails is told, and the next one is made', () => {
  const written: Partial<Shortcut>[] = []
  const { runtime } = runtimeRecord({ platform: 'win32', folder: 'C:\\Vellora\\apps' })
  const windows = {
    readShortcut: () => undefined,
    // `push` gives the new length, which is never below zero, so this records the shortcut and
    // also answers that it was not written.
    writeShortcut: (_path: string, _how: string, shortcut: Partial<Shortcut>) => written.push(shortcut) < 0,
    setApplicationId: () => {
      throw new Error('no rights')
    },
  }
  expect(registerWithWindows({ ...runtime, login: { ...runtime.login, windows } })).toEqual([
    expect.stringMatching(
      /^Windows did not create the Start menu shortcut .*Vellora \(dev\)\.lnk, so pop-ups/,
    ),
    "Could not set the app's id for Windows (no rights), so its taskbar button and pop-ups may not be Vellora's",
  ])
  expect(written).toMatchObject([
    {
      target: expect.stringMatching(/\\wscript\.exe$/),
      args: expect.stringMatching(/unseen\.js" "\/usr\/bin\/node" "C:\\Vellora\\script\\start\.mjs"$/),
    },
  ])
})
