import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { describe, expect, onTestFinished, test } from 'vitest'

const PROPERTY_STORE_IN_MEMORY = '{9A02E012-6303-4E1E-B9A1-630F802592C5}'

/** No other system has the libraries that this loads. */
const windowsRuntime = async () => (await import('./windows-runtime.ts')).windowsRuntime()

describe.runIf(process.platform === 'win32')('on Windows', () => {
  test('a shortcut is read back as it was written, and an update leaves the rest of it', async () => {
    const { login } = await windowsRuntime()
    const folder = mkdtempSync(join(tmpdir(), 'vellora-shortcut-'))
    onTestFinished(() => rmSync(folder, { recursive: true }))
    const path = join(folder, 'Vellora שלום.lnk')
    const written = {
      target: process.execPath,
      folder,
      args: '"C:\\a b\\start.mjs"',
      description: 'Vellora, started from this checkout',
      icon: 'C:\\a b\\icon.ico',
      iconIndex: 0,
      applicationId: 'app.vellora.desktop.test',
      toastActivator: '{B7C41E52-3D0A-4E6F-9A27-58D1C0E6F3B9}',
    }
    expect(() => login.windows?.readShortcut(path)).toThrow()
    expect(login.windows?.writeShortcut(path, 'create', written)).toBe(true)
    // Wine keeps no ids in a shortcut.
    const ids = { applicationId: expect.any(String), toastActivator: expect.any(String) }
    expect(login.windows?.readShortcut(path)).toEqual({ ...written, ...ids })
    login.windows?.writeShortcut(path, 'update', { icon: 'C:\\other.ico' })
    expect(login.windows?.readShortcut(path)).toEqual({ ...written, ...ids, icon: 'C:\\other.ico' })
  })

  test("a shortcut's ids are read back as they were written", async () => {
    const { withComObject } = await import('./com-object.ts')
    const { I_PROPERTY_STORE, readIds, writeIds } = await import('./shortcut-ids.ts')
    const ids = { applicationId: 'app.שלום', toastActivator: '{B7C41E52-3D0A-4E6F-9A27-58D1C0E6F3B9}' }
    withComObject(PROPERTY_STORE_IN_MEMORY, I_PROPERTY_STORE, store => {
      expect(readIds(store)).toEqual({ applicationId: '', toastActivator: '' })
      writeIds(store, ids)
      writeIds(store, { applicationId: 'app.other' })
      expect(readIds(store)).toEqual({ ...ids, applicationId: 'app.other' })
    })
  })

  test('a login item is kept in the registry', async () => {
    const { login } = await windowsRuntime()
    const item = {
      name: `Vellora test ${process.pid}`,
      path: process.execPath,
      args: ['C:\\שלום\\start.mjs'],
    }
    await login.write({ ...item, enabled: false, openAtLogin: true })
    expect((await login.read(item)).items).toEqual([{ ...item, enabled: false }])
    await login.write({ ...item, enabled: false, openAtLogin: false })
    expect((await login.read(item)).items).toEqual([])
  })

  test('Windows takes the wish to stay awake, and the id of the application', async () => {
    const { keepSystemAwake, login } = await windowsRuntime()
    keepSystemAwake(true)
    keepSystemAwake(false)
    login.windows?.setApplicationId('app.vellora.desktop.test')
  })
})
