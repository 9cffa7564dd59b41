import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { expect, test } from 'vitest'
import { isRunning } from '../../testing/torture/is-running.ts'

const SOURCE = `
  import { runProgram } from ${JSON.stringify(new URL('run-program.ts', import.meta.url))}
  const run = (source, onStdout) => runProgram(process.execPath, ['-e', source], {
    signal: new AbortController().signal, timeoutMs: 60_000, onStdout,
  })
  await run('')
  const wait = 'console.log(process.pid); setInterval(() => {}, 1000)'
  const tell = pid => process.stdout.write(pid)
  await Promise.all([run(wait, tell), run(wait, tell)])`

test('the programs of a process that is killed end with it', async () => {
  const killed = spawn(process.execPath, ['--input-type=module', '-e', SOURCE], {
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const pids: number[] = []
  while (pids.length < 2) {
    const [said] = await once(killed.stdout, 'data')
    pids.push(...String(said).trim().split('\n').map(Number))
  }
  expect(pids.map(isRunning)).toEqual([true, true])
  killed.kill('SIGKILL')
  await expect.poll(() => pids.some(isRunning)).toBe(false)
})
