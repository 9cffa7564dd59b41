import { execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { lastBuild, sourcesChangedAt } from '../../../build-sources.ts'
import type { Computer } from './computer.ts'
import { atExit } from './leftovers.ts'

export type Application = {
  readonly pid: number | undefined
  readonly hasEnded: () => boolean
  readonly signal: (signal: NodeJS.Signals) => void
  readonly ended: Promise<unknown>
  /** Its standard output and error so far, and how it ended. */
  readonly output: () => string
}

const DESKTOP = join(import.meta.dirname, '../../..')

/** Builds all that runs, if its source has changed. */
export async function buildVellora(): Promise<void> {
  // Starting the build to find that out takes ten times as long.
  if (sourcesChangedAt() <= lastBuild()) return
  return new Promise((resolve, reject) => {
    execFile(
      process.execPath,
      [join(DESKTOP, 'build.ts')],
      { env: { NO_COLOR: '1' } },
      (error, out, stderr) => (error ? reject(new Error(`${out}${stderr}`.trim())) : resolve()),
    )
  })
}

/** Starts the main process with an unseen window that Playwright can join. */
export function spawnApplication(dataFolder: string, env: Computer['environment']): Application {
  const switches = ['--vellora-quiet-window', '--vellora-debugging-port', `--user-data-dir=${dataFolder}`]
  const child = spawn(process.execPath, [join(DESKTOP, 'src/main/entry.js'), ...switches], {
    cwd: dataFolder,
    env,
    stdio: ['ignore', 'pipe', 'pipe'],
  })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) {
    stream.setEncoding('utf8').on('data', text => {
      output += text
      process.stderr.write(text)
    })
  }
  child.once('exit', (code, signal) => {
    output += `It ended with ${signal ?? `code ${code}`}.\n`
  })
  const cancelKill = atExit(() => child.kill('SIGKILL'))
  return {
    pid: child.pid,
    hasEnded: () => child.exitCode !== null || child.signalCode !== null,
    signal: signal => void child.kill(signal),
    ended: once(child, 'exit').then(cancelKill),
    output: () => output,
  }
}
