/*
 * Writes Linux login items and reads them back, in a temporary folder made anew for each test.
 * XDG_CONFIG_HOME points there, so the person's own autostart entries stay untouched.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { autostartEntry, createLogin } from './login.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vellora-login-'))
  vi.stubEnv('XDG_CONFIG_HOME', folder)
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true, force: true })
})

/**
 * Left undoubled, the percent sign before the "f" would begin a field code.
 */
const awkward = 'a b "c" $HOME `x` back\\slash 100% %f שלום'

test('a login item is read back as it was written, less its switches, and can be taken away', async () => {
  const login = createLogin('linux')
  const item = { name: 'VelloraDev', path: `/opt/${awkward}`, args: [awkward, '--hidden'], enabled: false }
  expect((await login.read(item)).items).toEqual([])
  await login.write({ ...item, openAtLogin: true })
  // "--hidden" is dropped on reading because it starts with a dash.
  expect((await login.read(item)).items).toEqual([{ ...item, args: [awkward] }])

  await login.write({ ...item, openAtLogin: false })
  // Removing an entry that is already gone must not fail.
  await login.write({ ...item, openAtLogin: false })
  expect(readdirSync(join(folder, 'autostart'))).toEqual([])
})

test('the command is quoted as desktops read it', () => {
  // Started once with `gio launch`, which gave the program these very words.
  const entry = autostartEntry({ name: 'Vellora', path: '/bin/x', args: [awkward], enabled: true })
  // A quote becomes \" for the command and then \\" for the file, so the single backslash ends up
  // as four.
  expect(entry.split('\n')).toContain(
    String.raw`Exec="/bin/x" "a b \\"c\\" \\$HOME \\${'`'}x\\${'`'} back\\\\slash 100%% %%f שלום"`,
  )
})
