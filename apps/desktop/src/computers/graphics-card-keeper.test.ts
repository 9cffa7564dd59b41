import { expect, test, vi } from 'vitest'
import type { ProgramRun } from '../programs/run-program.ts'
import { createGraphicsCardKeeper } from './graphics-card-keeper.ts'
import { readGraphicsCard } from './graphics-report.ts'

const CARD = { vendor: 'nvidia', memoryGb: 8 }
const ADAPTER = {
  name: 'RTX',
  pnpDeviceId: 'PCI\\VEN_10DE&DEV_1',
  adapterRam: null,
  memorySize: 8 * 1024 ** 3,
}

test.each<[Partial<ProgramRun>, object]>([
  [{ stdout: Buffer.from(`${JSON.stringify(ADAPTER)}\r\n`) }, { card: CARD }],
  [{ stdout: Buffer.from('[]') }, { why: expect.stringContaining('listed no graphics card') }],
  [{ code: 1 }, { why: 'PowerShell could not list the graphics cards (it ended with code 1).' }],
  [{ stopped: 'timeout' }, { why: expect.stringContaining('had not answered after 30 seconds') }],
])("PowerShell's report %#", async (ended, reading) => {
  const run = async () => ({ code: 0, signal: null, stdout: Buffer.alloc(0), stderr: '', ...ended })
  expect(await readGraphicsCard({ platform: 'win32', systemRoot: 'C:\\Windows', run })).toEqual(reading)
})

test('the card is read again after a day, and kept while readings fail every ten minutes', async () => {
  let minutes = 0
  const read = vi.fn().mockResolvedValueOnce({ card: CARD }).mockResolvedValue({ why: 'Not today.' })
  const warn = vi.fn()
  const keeper = createGraphicsCardKeeper({ read, logger: { warn }, now: () => minutes * 60_000 })
  keeper.start()
  const readings = []
  for (minutes of [0, 1439, 1440, 1449, 1450]) {
    expect(await keeper.card()).toEqual(CARD)
    readings.push(read.mock.calls.length)
  }
  expect(readings).toEqual([1, 1, 2, 2, 3])
  expect(warn.mock.calls).toEqual([['Not today.']])
})
