import {
  copyFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { testService } from '../fixtures/test-service.ts'

const LOST = /service\.sqlite, is missing or empty, but other files of its data are there/
const DAMAGED_LOG = /service\.sqlite-wal is damaged/

test('with an older database, newer files are set aside, and return with the newer one', async () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  const first = await testService()
  const { dataFolder } = first
  const database = join(dataFolder, 'service.sqlite')
  first.join('noa')
  const older = first.service.files.add(Buffer.from('older'), 'text/plain')
  await first.stop()
  copyFileSync(database, join(dataFolder, 'backup'))
  const second = await testService({ dataFolder })
  const newer = second.service.files.add(Buffer.from('newer'), 'text/plain')
  await second.stop()
  const files = () => readdirSync(join(dataFolder, 'files')).toSorted()
  expect(files()).toEqual([older.id, newer.id].toSorted())

  copyFileSync(database, join(dataFolder, 'newest'))
  copyFileSync(join(dataFolder, 'backup'), database)
  await (await testService({ dataFolder })).stop()
  expect(files()).toEqual([older.id])
  expect(told.mock.lastCall?.[0]).toContain("1 file was not listed in the online service's database")

  copyFileSync(join(dataFolder, 'newest'), database)
  const back = await testService({ dataFolder })
  expect(readFileSync(back.service.files.pathOf(newer.id), 'utf8')).toBe('newer')
  expect(readdirSync(join(dataFolder, 'set aside'))).toEqual([])
})

test('what was set aside long ago goes', async () => {
  const { dataFolder, stop } = await testService()
  await stop()
  const aside = join(dataFolder, 'set aside')
  const lately = new Date(Date.now() - 80 * DAY_MS).toISOString().slice(0, 10)
  for (const day of ['2026-01-02', lately]) {
    mkdirSync(join(aside, day))
    writeFileSync(join(aside, day, 'stray'), 'stray')
  }
  await testService({ dataFolder })
  expect(readdirSync(aside)).toEqual([lately])
})

test.each([
  ['is missing', rmSync, LOST],
  ['is empty', (database: string) => truncateSync(database), LOST],
  ['lost the log that held all of it', (database: string) => rmSync(`${database}-wal`), LOST],
  [
    'has a log with a damaged start',
    (database: string) => {
      const log = readFileSync(`${database}-wal`)
      writeFileSync(`${database}-wal`, log.fill(7, 0, 100))
    },
    DAMAGED_LOG,
  ],
])('a database that %s is not begun anew beside older files', async (_, damage, words) => {
  const killed = await testService()
  const { id } = killed.service.files.add(Buffer.from('kept'), 'text/plain')
  const copy = mkdtempSync(join(tmpdir(), 'vellora-online-'))
  onTestFinished(() => rmSync(copy, { recursive: true }))
  cpSync(killed.dataFolder, copy, { recursive: true })
  const database = join(copy, 'service.sqlite')
  damage(database)
  const before = readdirSync(copy)
  await expect(testService({ dataFolder: copy })).rejects.toThrow(words)
  expect(readdirSync(copy)).toEqual(before)
  expect(existsSync(join(copy, 'files', id))).toBe(true)
})

test('a database without any person is not begun with beside older files', async () => {
  const { dataFolder, service, stop } = await testService()
  const { id } = service.files.add(Buffer.from('kept'), 'text/plain')
  await stop()
  await expect(testService({ dataFolder })).rejects.toThrow(LOST)
  expect(readdirSync(join(dataFolder, 'files'))).toEqual([id])
})
