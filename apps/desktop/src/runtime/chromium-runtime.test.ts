import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { NO_LINKS, NO_SIGNALS } from '../../testing/system-gaps.ts'
import { runFixture } from './fixtures/run.ts'

test.skipIf(NO_SIGNALS)(
  'a quit ends the window, the browser and the process, and a second start only tells the first',
  async () => {
    const folder = makeFolder()
    const { run, args } = startOn(folder)
    await run.printed('shown')
    expect(programsUsing(folder).length).toBeGreaterThan(1)

    expect(await runFixture('whole-run.ts', args).ended).toBe(0)
    await run.printed('another start')

    run.process.kill('SIGTERM')
    expect(await run.ended).toBe(0)
    expect(run.lines).toContain('will quit')
    expect(programsUsing(folder)).toEqual([])
  },
)

test.skipIf(NO_LINKS)(
  'the window opens though the power went when this computer had another name',
  async () => {
    const folder = makeFolder()
    const profile = join(folder, 'session data')
    mkdirSync(profile)
    symlinkSync('old-name-4242', join(profile, 'SingletonLock'))
    await startOn(folder).run.printed('shown')
  },
)

function makeFolder(): string {
  return mkdtempSync(join(tmpdir(), 'vellora-runtime-'))
}

function startOn(folder: string) {
  const args = ['--vellora-quiet-window', `--user-data-dir=${folder}`]
  const run = runFixture('whole-run.ts', args)
  onTestFinished(async () => {
    run.process.kill('SIGKILL')
    await run.ended
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
  })
  return { run, args }
}

function programsUsing(folder: string): readonly string[] {
  const programs = execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8', maxBuffer: 1e8 })
  return programs.split('\n').filter(line => line.includes(folder))
}
