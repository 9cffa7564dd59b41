/*
 * Runs whole starts against a recorded runtime and real files in a temporary folder. `done` lists
 * what the runtime was told to do, in order, `windows` holds the windows opened, and `ask` calls a
 * handler as the page would. Tests prepare the data folder first, because a start reads its
 * settings, version and marks from there. Much of what follows a start is not awaited by it, so
 * those results are polled with `vi.waitFor`.
 */
import { setMaxListeners } from 'node:events'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type RecordSettings, runtimeRecord } from './fixtures/runtime-record.ts'
import { startVellora } from './start.ts'
import { markOpenAfterUpdate, takeOpenAfterUpdateMark } from './updates/update-restart.ts'

// Every start adds its own listeners for uncaught errors.
setMaxListeners(0, process, process.stderr)

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vellora-start-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

/**
 * Keeps the data inside the temporary folder. `arguments` comes after the spread, because the
 * settings' own list would otherwise replace the one that names the data folder.
 */
function recordIn(settings: RecordSettings = {}) {
  const args = [`--user-data-dir=${join(folder, 'data')}`, ...(settings.arguments ?? [])]
  return runtimeRecord({ folder, ...settings, arguments: args })
}

function keepSettings(text: string) {
  mkdirSync(join(folder, 'data'))
  writeFileSync(join(folder, 'data', 'computer-settings.json'), text)
}

test('a damaged settings file costs the settings, not the start', async () => {
  // The closing brace is missing. Expecting "en" below shows that the readable part of the file is
  // not used either.
  keepSettings('{"language": "he"')
  const { runtime, ask, done, windows } = recordIn()
  await startVellora(runtime)
  expect(windows[0]?.settings.pageArguments).toEqual(['--vellora-language=en'])
  expect(done).toContain('look system')
  expect(await ask('settings:computer')).toMatchObject({
    ok: true,
    value: { language: 'en', look: 'system' },
  })
  await vi.waitFor(() =>
    expect(readFileSync(join(folder, 'data', 'logs', 'session.log'), 'utf8')).toContain('is damaged'),
  )
})

test('a start at login stays in the tray until Vellora is started again', async () => {
  const { runtime, startAgain, windows } = recordIn({ arguments: ['--hidden'] })
  const started = startVellora(runtime)
  await started
  expect(windows).toHaveLength(0)
  // Stands for a second start of the program, which reaches the running one through
  // `onSecondInstance`.
  startAgain()
  await vi.waitFor(() => expect(windows).toHaveLength(1))
})

test('a second start quits without a word', async () => {
  const { runtime, done, windows } = recordIn()
  // Without the lock, the start returns before it claims the data or wires anything.
  await startVellora({
    ...runtime,
    application: { ...runtime.application, takeSingleInstanceLock: async () => false },
  })
  expect(done.at(-1)).toBe('quit')
  expect(windows).toHaveLength(0)
})

test('a start that fails says why, then quits', async () => {
  const { runtime, done } = recordIn()
  // A missing icon makes the wiring fail, so the error passes through `startVellora` to the box
  // and then to the quit.
  await startVellora({ ...runtime, shell: { ...runtime.shell, readPicture: () => undefined } })
  await vi.waitFor(() => expect(done.at(-1)).toBe('quit'))
  const icon = join(folder, 'resources', 'icon.ico')
  expect(done).toContain(`error "Vellora could not start" "Vellora's icon is missing or unreadable: ${icon}"`)
})

test('a start that can keep nothing says where', async () => {
  const data = join(folder, 'data')
  // A file where the data folder should be, so that the folder cannot be made on any system.
  writeFileSync(data, '')
  const { runtime, done } = recordIn()
  await startVellora(runtime)
  await vi.waitFor(() => expect(done.at(-1)).toBe('quit'))
  // The line just before the quit, so the box was shown first.
  expect(done.at(-2)).toContain(`"Vellora could not start" "Vellora cannot write in ${data}.`)
})

test('a start on data that a newer Vellora changed says so, and leaves it as it is', async () => {
  // Not valid JSON, so a start that got as far as treating the settings as damaged could change
  // the file. The listing at the end also shows that no log folder was made.
  keepSettings('what an older one takes for damaged')
  writeFileSync(join(folder, 'data', 'data-version.json'), '1000')
  const { runtime, done, windows } = recordIn()
  await startVellora(runtime)
  expect(done.slice(-2)).toEqual([
    'error "Vellora could not start" "This data was used by a newer Vellora. Update first."',
    'quit',
  ])
  expect(windows).toHaveLength(0)
  expect(readdirSync(join(folder, 'data'))).toEqual(['computer-settings.json', 'data-version.json'])
})

test('another language restarts Vellora with its window, once its person has nothing to keep', async () => {
  keepSettings('{"language": "he"}')
  // A start with `--updated` stays in the tray without this mark, and the test needs a window that
  // can be asked about unsaved work.
  markOpenAfterUpdate(join(folder, 'data'))
  const { runtime, ask, done, windows } = recordIn({ arguments: ['--updated', '--more'] })
  await startVellora(runtime)
  expect(await ask('settings:change-computer', { language: 'en' })).toMatchObject({ ok: true })
  await vi.waitFor(() => expect(windows[0]?.pushed).toContainEqual(['unsaved:ask', { id: 1 }]))
  // The restart has to wait for the page's answer. The answer below carries id 1, the same as the
  // question.
  expect(done.join()).not.toContain('relaunch')
  ask('unsaved:answer', 1, 'nothing')
  await vi.waitFor(() => expect(done.at(-1)).toBe('quit'))
  // `--updated` is dropped, as the next start is not made by an update, while the data folder and
  // unknown arguments are kept.
  expect(done).toContain(`relaunch --user-data-dir=${join(folder, 'data')} --more`)
})

test.each([
  ['on its usual data has a login item while it runs', false, ['on', 'off']],
  ['on data of its own leaves the login item alone', true, []],
])('a run from source %s', async (_, hasOwnData, written) => {
  // `runtimeRecord` alone passes no `--user-data-dir`, which makes it a run on the usual data.
  const { runtime, done } = (hasOwnData ? recordIn : runtimeRecord)({ folder, arguments: ['--hidden'] })
  await startVellora(runtime)
  runtime.application.quit()
  await vi.waitFor(() => expect(done).toContain('quit'))
  expect(done.filter(line => line.startsWith('login'))).toEqual(
    written.map(state => `login item VelloraDev ${state}`),
  )
})

// The second row shows that `--hidden` outweighs the mark.
test.each([
  [['--updated'], false, 0],
  [['--updated', '--hidden'], true, 0],
])('a start with %j, the mark of an asked restart %s, opens %i windows', async (args, isMarked, opened) => {
  if (isMarked) markOpenAfterUpdate(join(folder, 'data'))
  const { runtime, windows } = recordIn({ arguments: args })
  await startVellora(runtime)
  expect(windows).toHaveLength(opened)
  // False means that the start had already taken the mark, or that there was none, so it cannot
  // open a window at some later start.
  expect(takeOpenAfterUpdateMark(join(folder, 'data'))).toBe(false)
})
