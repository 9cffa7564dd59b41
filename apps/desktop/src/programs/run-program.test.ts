/*
 * Runs real child processes, mostly Node itself with a short script, to pin down how a run ends:
 * by itself, by a stop, by a failed start, or with a child still holding its output. The `script`
 * helper goes straight to `runProgram` and looks at the plain result, while the failure test goes
 * through `runToEnd` and looks at the sentences. The last table checks only how exit codes are
 * sorted, without starting anything.
 */
import { expect, test } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../testing/system-gaps.ts'
import { isRunning } from '../../testing/torture/is-running.ts'
import { ProgramEndedWithError } from './program-failures.ts'
import { type ProgramRunOptions, runProgram } from './run-program.ts'
import { runToEnd } from './run-to-end.ts'

const never = new AbortController().signal
const script = (source: string, options: Partial<ProgramRunOptions> = {}) =>
  runProgram(process.execPath, ['-e', source], { signal: never, timeoutMs: 20_000, ...options })

test('a program gets its input, and its output comes back whole, also when a listener fails', async () => {
  const run = await script('process.stdin.pipe(process.stdout); process.exitCode = 3', {
    input: 'שלום',
    // The listener throws on purpose: the piece is stored before the listener is told, so the
    // output must still be whole.
    onStdout: () => {
      throw new Error('no')
    },
  })
  expect([run.stdout.toString(), run.code, run.stopped]).toEqual(['שלום', 3, undefined])
})

test('only the end of a long complaint is kept', async () => {
  const { stderr } = await script("process.stderr.write('a'.repeat(100000) + 'end')")
  // Of 100,003 characters the last 65,536 stay, so the tail is the three of "end" after one "a".
  expect([stderr.length, stderr.slice(-4)]).toEqual([65_536, 'aend'])
})

test.each(['abort', 'timeout'] as const)('a run that ends by %s takes along all it started', async reason => {
  const abort = new AbortController()
  const source = `
    const child = require('node:child_process').spawn(process.execPath, ['-e', 'setInterval(() => {}, 1000)'])
    console.log(child.pid)`
  // The timeout case needs enough time for the script to start its child and print the pid, which
  // the last check reads.
  const timeoutMs = reason === 'timeout' ? 4000 : 20_000
  const run = await script(`${source}; setInterval(() => {}, 1000)`, {
    signal: abort.signal,
    timeoutMs,
    // The first output is the child's pid, so the abort can't come before there is a child to take
    // along.
    onStdout: () => reason === 'abort' && abort.abort(),
  })
  expect(run.stopped).toBe(reason)
  // The run may resolve a little before the system has cleared away the killed child, hence the
  // polling.
  await expect.poll(() => isRunning(Number(run.stdout))).toBe(false)
})

test('a program that leaves its output to a child ends the run before the child ends', async () => {
  const run = await script(`
    const args = ['-e', 'setTimeout(() => {}, 60_000)']
    const child = require('node:child_process').spawn(process.execPath, args, { stdio: 'inherit', detached: true })
    console.log(child.pid)
    child.unref()`)
  // The child keeps the inherited pipes open for 60 seconds, so "close" can't come in time. The
  // run ends through the grace period after "exit", well within its 20 seconds, and so counts as
  // not stopped.
  expect([run.code, run.stopped]).toEqual([0, undefined])
  const child = Number(run.stdout)
  expect(isRunning(child)).toBe(true)
  // No stop took place, so nothing else ends the detached child early.
  process.kill(child)
})

test.skipIf(NO_SHELL_SCRIPTS)(
  'a process that has too many files open fails its run, and nothing else',
  async () => {
    // The low limit set by `ulimit` lets the loop use up the file handles quickly. The first run
    // shows that the program starts while handles are free.
    const source = `
    import { openSync } from 'node:fs'
    import { runProgram } from ${JSON.stringify(new URL('run-program.ts', import.meta.url))}
    const run = () => runProgram('true', [], { signal: new AbortController().signal, timeoutMs: 5_000 })
    await run()
    try { while (true) openSync('/dev/null') } catch {}
    await run().catch(error => console.log(error.code))`
    const { stdout, stderr, code } = await runProgram(
      'sh',
      ['-c', 'ulimit -n 100; exec "$0" --input-type=module -e "$1"', process.execPath, source],
      { signal: never, timeoutMs: 20_000 },
    )
    // Empty errors and code 0 show that the failed start reached the `catch` as a rejection and
    // did not bring the process down.
    expect([stdout.toString(), stderr, code]).toEqual(['EMFILE\n', '', 0])
  },
)

test('failures say what was going on', async () => {
  const options = { signal: never, timeoutMs: 300 }
  await expect(runToEnd('Reading', '/no/such/program', [], options)).rejects.toThrow(
    'Reading could not be started (/no/such/program): spawn',
  )
  // The limit of 300 ms is 0.005 minutes, which the sentence rounds to 0.
  const slow = ['-e', 'setTimeout(() => {}, 60_000)']
  await expect(runToEnd('Reading', process.execPath, slow, options)).rejects.toThrow(
    'Reading had not finished after 0 minutes, so Vellora stopped it.',
  )
  await expect(
    runToEnd('Reading', process.execPath, slow, { ...options, signal: AbortSignal.abort() }),
  ).rejects.toThrow('Making was stopped.')
  // This program has to end by itself, so it gets a longer limit than the 300 ms that starting
  // Node could exceed.
  const failing = ['-e', "process.stderr.write('no'); process.exitCode = 2"]
  await expect(
    runToEnd('Reading', process.execPath, failing, { ...options, timeoutMs: 60_000 }),
  ).rejects.toThrow('Reading failed (ended with code 2): no')
})

// The crash range runs from 3,221,225,472 to 3,489,660,927, so the cases lie below, above and
// inside it; 0 and null are turned down before the range is looked at.
test.each([
  [1, true],
  [255, true],
  [4_294_967_294, true],
  [3_199_971_767, true],
  [3_221_225_477, false],
  [0, false],
  [null, false],
])('an end with code %s refuses the file: %s', (code, refused) => {
  expect(new ProgramEndedWithError('no', { code, signal: null }).refused).toBe(refused)
})
