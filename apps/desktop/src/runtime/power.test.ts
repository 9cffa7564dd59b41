import { expect, onTestFinished, test, vi } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../testing/system-gaps.ts'
import { isRunning } from '../../testing/torture/is-running.ts'
import { standInProgram } from './fixtures/stand-in-program.ts'
import { createPower } from './power.ts'

test.skipIf(NO_SHELL_SCRIPTS)('the computer is kept awake from start to stop', async () => {
  const inhibitor = standInProgram(
    'systemd-inhibit',
    'echo $$ >"$HERE/pid"; for last; do :; done; exec "$last"',
  )
  onTestFinished(inhibitor.remove)
  const onFailure = vi.fn()
  const power = createPower('linux')
  const id = power.start('prevent-app-suspension', onFailure)
  const pid = await vi.waitFor(() => Number(inhibitor.wrote('pid')) || Promise.reject(new Error('not yet')))
  expect(isRunning(pid)).toBe(true)
  power.stop(id)
  await vi.waitFor(() => expect(isRunning(pid)).toBe(false))
  power.stop(id)
  expect(onFailure).not.toHaveBeenCalled()
})

test.skipIf(NO_SHELL_SCRIPTS)(
  'a computer that can sleep all the same is told of, with the reason',
  async () => {
    const reasonOf = () =>
      new Promise(resolve => createPower('linux').start('prevent-app-suspension', resolve))
    const inhibitor = standInProgram('systemd-inhibit', 'echo "Failed to inhibit: no bus" >&2; exit 1')
    onTestFinished(inhibitor.remove)
    expect(await reasonOf()).toEqual(new Error('Failed to inhibit: no bus'))
    vi.stubEnv('PATH', '')
    expect(await reasonOf()).toMatchObject({ code: 'ENOENT' })
  },
)

test('Windows lets the computer sleep when the last holder has let go', () => {
  const keepSystemAwake = vi.fn()
  const power = createPower('win32', keepSystemAwake)
  const [one, other] = [0, 1].map(() => power.start('prevent-app-suspension', () => {}))
  for (const id of [one, one, other]) power.stop(id ?? 0)
  expect(keepSystemAwake.mock.calls).toEqual([[true], [true], [false]])
})
