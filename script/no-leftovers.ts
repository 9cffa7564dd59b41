/** Vitest setup: a test file fails when a server or a child process that it started outlives it. */
import { ChildProcess } from 'node:child_process'
import { subscribe } from 'node:diagnostics_channel'
import { Server } from 'node:net'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { afterAll, expect, vi } from 'vitest'

/** How long a process that was told to end may take on a busy machine. */
const GRACE_MS = 10_000

/** The watcher of `end-with-us.ts` is meant to outlive the process that started it, and then ends by itself. */
const WATCHER = /\[V\]ELLORA_STARTED_BY=/

/** Each with the name of the test that started it. */
const started = new Map<ChildProcess | Server, string>()

subscribe('child_process', message => note(fieldsOf(message).process))
subscribe('tracing:net.server.listen:asyncEnd', message => note(fieldsOf(message).server))

// Registered before the file's own hooks, so it runs after them.
afterAll(async () => {
  vi.useRealTimers()
  await vi.waitUntil(() => leftovers().length === 0, { timeout: GRACE_MS }).catch(() => undefined)
  const left = leftovers()
  const lines = left.map(([thing, test]) => `${describe(thing)}, started in: ${test}`)
  for (const [thing] of left) {
    if (thing instanceof Server) thing.close()
    else thing.kill('SIGKILL')
  }
  if (lines.length > 0) throw new Error(`Left running:\n${lines.join('\n')}`)
}, 2 * GRACE_MS)

function note(thing: unknown): void {
  if (thing instanceof ChildProcess || thing instanceof Server) {
    started.set(thing, expect.getState().currentTestName ?? 'the set-up of the file')
  }
}

function leftovers() {
  return [...started].filter(([thing]) => (thing instanceof Server ? thing.listening : isLeftRunning(thing)))
}

function isLeftRunning({ pid, exitCode, signalCode, spawnargs }: ChildProcess): boolean {
  return pid !== undefined && exitCode === null && signalCode === null && !WATCHER.test(spawnargs.join(' '))
}

function describe(thing: ChildProcess | Server): string {
  return thing instanceof Server
    ? `a server at ${JSON.stringify(thing.address())}`
    : `the process ${thing.spawnargs.join(' ').slice(0, 200)}`
}
