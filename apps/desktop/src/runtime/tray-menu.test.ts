/*
 * Checks that a menu becomes copyable data and that a press finds its way back through the item's
 * number.
 */
import { expect, test, vi } from 'vitest'
import { numberedMenu } from './tray-menu.ts'

test('a menu travels as plain data, and a press comes back by its number', () => {
  const press = { update: vi.fn(), open: vi.fn(), inside: vi.fn() }
  const menu = numberedMenu([
    { label: 'Version 1', enabled: false, press: press.update },
    { separator: true },
    { label: 'More', items: [{ label: 'Inside', press: press.inside }] },
    { label: 'Open Vellora', press: press.open },
  ])
  // `structuredClone` throws on a function, so this also shows that no `press` is left in the
  // entries.
  expect(structuredClone(menu.entries)).toEqual([
    { id: 1, label: 'Version 1', isEnabled: false },
    { id: 2, isEnabled: false },
    { id: 3, label: 'More', isEnabled: true, entries: [{ id: 4, label: 'Inside', isEnabled: true }] },
    { id: 5, label: 'Open Vellora', isEnabled: true },
  ])
  // Only the top level is pressed here: 1, 2, 3 and 5.
  for (const { id } of menu.entries) menu.press(id)
  expect([press.update, press.open, press.inside].map(({ mock }) => mock.calls.length)).toEqual([0, 1, 0])
  menu.press(4)
  expect(press.inside).toHaveBeenCalledOnce()
})
