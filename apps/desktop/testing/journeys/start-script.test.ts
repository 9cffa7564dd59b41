import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { mkdir, readdir, readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { test as anyTest, expect, onTestFinished } from 'vitest'
import { makeComputer } from './launcher/computer.ts'
import { until } from './launcher/until.ts'

/** Its signals, its unseen window and the entry for logging in are Linux's. */
const test = anyTest.runIf(process.platform === 'linux')

const SCRIPT = join(import.meta.dirname, '../../../../script/start.ts')

test('of two starts at once, one opens Vellora and the other ends with a word', async () => {
  const { start, homeFolder } = await terminal()
  const starts = [start(), start()]
  expect(await Promise.race(starts.map(({ ended }) => ended))).toEqual({
    code: 0,
    output: 'Vellora is open already. Its window comes forward.\n',
  })
  await until('the other to be up', () => starts.some(({ output }) => output().includes('Vellora is up.')))
  const atLogin = await readFile(join(homeFolder, '.config/autostart/VelloraDev.desktop'), 'utf8')
  expect(atLogin).toMatch(/^Exec=".*\/script\/start" "--hidden"$/m)
})

test('the demo pictures its unseen window without opening a port, and leaves nothing behind', async () => {
  const { start, homeFolder, temporaryFolder } = await terminal()
  const { output, ended } = start('--demo')
  const picture = await until('the picture', () => /A picture of it: (.*)\n/.exec(output())?.[1], 300_000)
  expect(await readFile(picture, 'latin1')).toMatch(/^.PNG/)
  expect(existsSync(join(dirname(picture), 'session data/DevToolsActivePort'))).toBe(false)
  expect(existsSync(join(homeFolder, '.config/autostart'))).toBe(false)

  process.kill(Number(/kill (\d+)/.exec(output())?.[1]))
  expect(await ended).toMatchObject({ code: 0 })
  expect(await readdir(temporaryFolder)).toEqual([])
})

async function terminal() {
  const { environment, homeFolder, end } = await makeComputer({})
  onTestFinished(end)
  const temporaryFolder = join(homeFolder, 'tmp')
  await mkdir(temporaryFolder)

  function start(...args: readonly string[]) {
    const started = spawn(process.execPath, [SCRIPT, ...args], {
      env: { ...environment, TMPDIR: temporaryFolder },
    })
    let output = ''
    for (const stream of [started.stdout, started.stderr]) {
      stream.setEncoding('utf8').on('data', text => {
        output += text
      })
    }
    const ended = once(started, 'close').then(([code]) => ({ code, output }))
    onTestFinished(async () => {
      started.kill()
      await ended
    })
    return { output: () => output, ended }
  }

  return { start, homeFolder, temporaryFolder }
}
