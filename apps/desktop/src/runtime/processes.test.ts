import { fileURLToPath } from 'node:url'
import { expect, test, vi } from 'vitest'
import { isRunning } from '../../testing/torture/is-running.ts'
import { runFixture } from './fixtures/run.ts'
import { createProcesses } from './processes.ts'

test('a utility process gives messages back whole and ends with all that it started', async () => {
  const script = fileURLToPath(new URL('fixtures/utility.ts', import.meta.url))
  const utility = createProcesses().startUtility(script, 'Vellora trying')
  const received: unknown[] = []
  utility.onMessage(message => received.push(message))
  const exit = new Promise<number>(utility.onExit)
  const sent = [undefined, null, { cmd: 'NODE_SOMETHING' }, { bytes: new Uint8Array([1, 2]), text: 'שלום' }]
  for (const message of sent) utility.post(message)
  await vi.waitFor(() => expect(received).toHaveLength(1 + sent.length))
  // Windows names the console so, if there is one.
  const title = process.platform === 'win32' ? expect.any(String) : 'Vellora trying'
  expect(received).toEqual([{ started: expect.any(Number), title }, ...sent])

  utility.kill()
  expect(await exit).toBeGreaterThan(128)
  await vi.waitFor(() => expect(isRunning(Object(received[0]).started)).toBe(false))
  utility.post('too late')
  utility.kill()
})

test('a killed main process leaves no utility process behind, nor what that started', async () => {
  const owner = runFixture('utility-owner.ts')
  const ids: number[] = JSON.parse(await owner.printed('ids'))
  expect(ids.map(isRunning)).toEqual([true, true])
  owner.process.kill('SIGKILL')
  await vi.waitFor(() => expect(ids.map(isRunning)).toEqual([false, false]))
})
