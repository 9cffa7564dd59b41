import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, symlinkSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterEach, expect, onTestFinished, test } from 'vitest'
import { NO_FILE_MODES, NO_FORMER_LOCK, NO_RESTART_IN_PLACE, NO_SIGNALS } from '../../testing/system-gaps.ts'
import { STARTS_AGAIN } from './application.ts'
import { type Run, runFixture } from './fixtures/run.ts'
import { notifyFirstInstance, refuseInstanceFromBefore, takeInstanceLock } from './single-instance.ts'

const folder = mkdtempSync(join(tmpdir(), 'vellora-application-'))
const runs: Run[] = []

function start(...args: string[]): Run {
  return runOnFolder('instance.ts', `--data=${folder}`, ...args)
}

function runOnFolder(fixture: string, ...args: string[]): Run {
  const run = runFixture(fixture, args)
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
  await first.printed('first')
  const second = start()
  await second.printed('second')
  await first.printed('another start')
  await start(`--data=${join(folder, 'elsewhere')}`).printed('first')

  first.process.kill('SIGKILL')
  await start().printed('first')
})

test.skipIf(NO_SIGNALS)(
  'a start waits for an instance that has stopped answering, and takes its place',
  async () => {
    const first = start()
    await first.printed('first')
    first.process.kill('SIGSTOP')
    const next = start()
    // By then it has knocked, and nobody has heard it.
    await new Promise(done => setTimeout(done, 800))
    first.process.kill('SIGKILL')
    await next.printed('first')
  },
)

test.skipIf(NO_FILE_MODES)(
  'a data folder has one instance, also by a link, and other accounts cannot look into it',
  async () => {
    const link = `${folder}-link`
    mkdirSync(folder, { recursive: true })
    chmodSync(folder, 0o755)
    symlinkSync(folder, link)
    onTestFinished(() => rmSync(link))
    const first = start()
    await first.printed('first')
    await start(`--data=${link}`).printed('second')
    await first.printed('another start')
    expect(statSync(folder).mode & 0o777).toBe(0o700)
  },
)

test.skipIf(NO_FORMER_LOCK)(
  'a Vellora from before an update is noticed on the data folder, whichever of the two starts first',
  async () => {
    const former = runOnFolder('former-instance.ts', folder)
    await former.printed('first')
    await expect(takeInstanceLock(folder, () => {})).rejects.toThrow('An older Vellora still runs')

    former.process.kill('SIGKILL')
    await start().printed('first')
    await runOnFolder('former-instance.ts', folder).printed('second')
  },
)

test('programs of other accounts neither bring the window forward nor pass for a running instance', async () => {
  const first = start()
  await first.printed('first')
  const { port, question } = JSON.parse(readFileSync(join(folder, 'instance.json'), 'utf8'))
  await once(connect(port, '127.0.0.1').end('?'.repeat(question.length)).resume(), 'close')
  first.process.kill('SIGKILL')
  await first.ended
  expect(first.lines).toHaveLength(1)

  const echo = createServer(socket => socket.pipe(socket)).listen(port, '127.0.0.1')
  onTestFinished(() => void echo.close())
  await once(echo, 'listening')
  expect(await notifyFirstInstance(folder)).toBe(false)
})

test('a start that finds the data folder in use by something that does not answer says so', async () => {
  mkdirSync(folder, { recursive: true })
  const other = new DatabaseSync(join(folder, 'instance.lock'))
  other.exec('BEGIN EXCLUSIVE')
  await expect(takeInstanceLock(folder, () => {}, 0)).rejects.toThrow(
    `Another Vellora uses ${folder} and does not answer.`,
  )
  other.close()
})

test.skipIf(NO_SIGNALS)(
  'a quit can be held twice, and goes its whole way when it is asked for again',
  async () => {
    const run = start('--cancel=before quit,will quit')
    await run.printed('first')
    run.process.kill('SIGTERM')
    expect(await run.ended).toBe(0)
    expect(run.lines.slice(1)).toEqual([
      'before quit',
      ...['before quit', 'windows close', 'will quit'],
      ...['before quit', 'windows close', 'will quit', 'browser ends', 'files are written'],
    ])
  },
)

test.skipIf(NO_SIGNALS)('a quit does not wait for work that only a person could end', async () => {
  const pipe = join(folder, 'pipe')
  mkdirSync(folder, { recursive: true })
  execFileSync('mkfifo', [pipe])
  const run = start(`--read=${pipe}`)
  await run.printed('first')
  run.process.kill('SIGTERM')
  await run.ended
  expect(run.lines.at(-1)).toBe('files are written')
})

test.skipIf(NO_RESTART_IN_PLACE)(
  'a relaunch comes after the end of this run, with the lock free',
  async () => {
    const run = start('--again')
    const end = 'files are written'
    await run.printed(end)
    while (run.lines.at(-1) === end) await new Promise(done => setTimeout(done, 10))
    expect(run.lines.at(-1)).toBe(`first ${run.process.pid}`)
  },
)

test('on Windows, the script that started it is asked for the next run, so that the online service stays', async () => {
  const run = start('--again', '--on-windows', '--vellora-from-terminal')
  expect(await run.ended).toBe(STARTS_AGAIN)
  expect(run.lines.at(-1)).toBe('files are written')
})

test('an instance from before an update is told from one of today', async () => {
  await start().printed('first')
  expect(() => refuseInstanceFromBefore(folder, Date.now() - 60_000)).not.toThrow()
  expect(() => refuseInstanceFromBefore(folder, Date.now() + 1)).toThrow('An older Vellora still runs')
})
