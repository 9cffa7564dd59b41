import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { ComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import { expect, onTestFinished, test } from 'vitest'
import { jsonFile } from '../files/json-file.ts'
import { createComputerSettingsKeeper } from './computer-settings-keeper.ts'

async function keeperOver(content?: string, refuses: (next: ComputerSettings) => boolean = () => false) {
  const folder = await mkdtemp(join(tmpdir(), 'settings-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  const file = join(folder, 'computer-settings.json')
  if (content !== undefined) await writeFile(file, content)
  const looks: string[] = []
  const lines: string[] = []
  const keeper = createComputerSettingsKeeper({
    store: jsonFile(file),
    logger: { warn: line => lines.push(line) },
    apply: next => {
      looks.push(next.look)
      if (refuses(next)) throw new Error('no such look')
    },
  })
  return { keeper, folder, looks, lines, stored: async () => JSON.parse(await readFile(file, 'utf8')) }
}

test('settings are read once, what does not read taking its usual value', async () => {
  const { keeper, looks } = await keeperOver('{"look": "pink", "language": "he"}')
  expect(keeper.current().language).toBe('en')
  await Promise.all([keeper.start(), keeper.start()])
  expect(await keeper.read()).toMatchObject({ look: 'system', language: 'he' })
  expect(looks).toEqual(['system'])
})

test('changes asked at once all end up in the file, also after one that failed', async () => {
  const { keeper, looks, stored } = await keeperOver(undefined, ({ look }) => look === 'light')
  const refused = expect(keeper.change({ look: 'light' })).rejects.toThrow('no such look')
  await Promise.all([keeper.change({ look: 'dark' }), keeper.change({ libraryLayout: 'list' }), refused])
  expect(await stored()).toMatchObject({ look: 'dark', libraryLayout: 'list' })
  expect(keeper.current()).toEqual(await stored())
  expect(looks).toEqual(['system', 'light', 'system', 'dark', 'dark'])
})

test('a damaged file is set aside and the usual settings hold', async () => {
  const { keeper, folder, lines } = await keeperOver('{"look": "da')
  await keeper.start()
  expect(keeper.current().look).toBe('system')
  await keeper.change({ look: 'light' })
  expect(await readdir(folder)).toHaveLength(2)
  expect([keeper.takeDamaged(), keeper.takeDamaged()]).toEqual([expect.stringContaining(folder), undefined])
  expect(lines).toEqual([expect.stringContaining('is damaged')])
})
