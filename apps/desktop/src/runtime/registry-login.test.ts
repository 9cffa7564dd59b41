import { expect, test } from 'vitest'
import { type Registry, registryLogin } from './registry-login.ts'

function testRegistry() {
  const values = new Map<string, Buffer>()
  const registry: Registry = {
    read: (key, name) => values.get(`${key}\\${name}`),
    write: (key, name, _type, data) => void values.set(`${key}\\${name}`, data),
    remove: (key, name) => void values.delete(`${key}\\${name}`),
  }
  return { values, registry }
}

test('a login item is read back as it was written, less its switches, and can be taken away', async () => {
  const { values, registry } = testRegistry()
  const login = registryLogin(registry)
  const item = {
    name: 'VelloraDev',
    path: "C:\\Users\\שרה O'Neil\\node.exe",
    args: ['C:\\a b\\start.mjs', '--hidden'],
  }
  expect((await login.read(item)).items).toEqual([])
  for (const enabled of [false, true]) {
    await login.write({ ...item, enabled, openAtLogin: true })
    expect((await login.read(item)).items).toEqual([{ ...item, args: ['C:\\a b\\start.mjs'], enabled }])
  }
  await login.write({ ...item, enabled: false, openAtLogin: false })
  expect(values.size).toBe(0)
})
