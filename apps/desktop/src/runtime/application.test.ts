import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import { type Run, runFixture } from './fixtures/run.ts'

const folder = mkdtempSync(join(tmpdir(), 'vellora-application-'))
const runs: Run[] = []

function start(...args: string[]): Run {
  const run = runFixture('instance.ts', [`--data=${folder}`, ...args])
  runs.push(run)
  return run
}

afterEach(async () => {
  for (const run of runs) run.process.kill('SIGKILL')
  await Promise.all(runs.splice(0).map(run => run.ended))
  rmSync(folder, { recursive: true, force: true })
})

test('one instance runs for a data folder, and a killed one leaves no lock behind', async () => {
  const first = start()
  await first.says('first')
  const second = start()
  await second.says('second')
  await first.says('another start')
  await start('--data=/elsewhere').says('first')

  first.process.kill('SIGSTOP')
  const next = start()
  // By then it has knocked, and nobody has heard it.
  await new Promise(done => setTimeout(done, 800))
  first.process.kill('SIGKILL')
  await next.says('first')
})

test('a quit can be held twice, and goes its whole way when it is asked for again', async () => {
  const run = start('--hold=before quit,will quit')
  await run.says('first')
  run.process.kill('SIGTERM')
  expect(await run.ended).toBe(0)
  expect(run.lines.slice(1)).toEqual([
    'before quit',
    ...['before quit', 'windows close', 'will quit'],
    ...['before quit', 'windows close', 'will quit', 'browser ends', 'files are written'],
  ])
})

test('a quit does not wait for work that only a person could end', async () => {
  const pipe = join(folder, 'pipe')
  mkdirSync(folder, { recursive: true })
  execFileSync('mkfifo', [pipe])
  const run = start(`--read=${pipe}`)
  await run.says('first')
  run.process.kill('SIGTERM')
  await run.ended
  expect(run.lines.at(-1)).toBe('files are written')
})

test('a relaunch comes after the end of this run, with the lock free', async () => {
  const run = start('--again')
  const end = 'files are written'
  await run.says(end)
  while (run.lines.at(-1) === end) await new Promise(done => setTimeout(done, 10))
  expect(run.lines.at(-1)).toBe(`first ${run.process.pid}`)
})
