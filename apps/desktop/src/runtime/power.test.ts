import { expect, onTestFinished, test, vi } from 'vitest'
import { isRunning } from './fixtures/run.ts'
import { standInProgram } from './fixtures/stand-in-program.ts'
import { createPower } from './power.ts'

test('the computer is kept awake from start to stop', async () => {
  const inhibitor = standInProgram(
    'systemd-inhibit',
    'echo $$ >"$HERE/pid"; for last; do :; done; exec "$last"',
  )
  onTestFinished(inhibitor.remove)
  const power = createPower('linux')
  const id = power.start('prevent-app-suspension')
  const pid = await vi.waitFor(() => Number(inhibitor.wrote('pid')) || Promise.reject(new Error('not yet')))
  expect(isRunning(pid)).toBe(true)
  power.stop(id)
  await vi.waitFor(() => expect(isRunning(pid)).toBe(false))
  power.stop(id)
})
