/*
 * Runs the real shell, with its leave guard and quit rules, on a recorded runtime and compares the
 * actions in `done` with what a person should see. Tests open, close, crash or quit, give the
 * page's answer by hand, and let pending promises settle before they look. Timers and the date are
 * faked, so limits of seconds or minutes pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type RecordSettings, runtimeRecord } from '../fixtures/runtime-record.ts'
import { UNSAVED_CHANNELS, type UnsavedAnswer } from '../window-calls.ts'
import { longWorkBegun } from './long-work.ts'
import { createShell } from './shell.ts'

// `setImmediate` is not in the list, so `later` still works while the clock stands still.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }))
afterEach(() => void vi.useRealTimers())

function shellOver(settings?: RecordSettings, keepsRunningInTray = true) {
  const record = runtimeRecord(settings)
  const shell = createShell({
    runtime: record.runtime,
    pageUrl: 'https://app.vellora.localhost/',
    bridge: '/bridge.js',
    language: 'he',
    keepsRunningInTray: () => keepsRunningInTray,
    unseen: false,
  })
  // Drops what making the shell recorded, so that `done` begins with the test's own steps.
  record.done.length = 0
  const answer = (given: UnsavedAnswer) => {
    // Each shell has a new guard that numbers its questions from 1, so this answers the first one
    // only. The guard ignores any other id.
    shell.leaving.answer(1, given)
    return later()
  }
  return { ...record, shell, answer }
}

/**
 * Promise callbacks that are already queued run before `setImmediate` fires, so chains of awaits
 * get to their end first.
 */
const later = () => new Promise(done => setImmediate(done))

test('the close button hides the window to the tray, and the same window comes back', async () => {
  const { shell, windows, done, answer } = shellOver()
  shell.openWindow()
  // The close is cancelled at once. The window hides only after the guard has its answer.
  expect(windows[0]?.close()).toBe(false)
  await answer('nothing')
  expect(shell.isWindowShown()).toBe(false)
  shell.openWindow()
  expect(done).toEqual(['load window 1', 'hide window 1', 'show window 1 focused'])
})

test.each([
  ['a person does not want Vellora in the tray', true, false],
  ['the desktop has no tray', false, true],
])('the close button quits when %s, and the terminal says why', async (_, hasTray, keepsRunningInTray) => {
  const said = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { shell, windows, done, answer } = shellOver({ hasTray }, keepsRunningInTray)
  shell.openWindow()
  windows[0]?.close()
  await answer('leave')
  expect(done).toEqual(['load window 1', 'quit'])
  expect(windows[0]?.isDestroyed()).toBe(true)
  expect(said.mock.calls).toEqual([["Vellora's window was closed, so Vellora quits."]])
  said.mockRestore()
})

test('a quit without a window asks nobody', async () => {
  const { runtime, done } = shellOver()
  runtime.application.quit()
  await later()
  expect(done).toEqual(['quit'])
})

test('Vellora comes back when it is opened while it still ends its work to quit', async () => {
  const { shell, runtime, done } = shellOver({ arguments: ['--hidden', '--user-data-dir=/data'] })
  // Holds the quit open as unfinished work would. By then it is confirmed, so opening the window
  // relaunches instead of making a window.
  runtime.application.onWillQuit(quit => quit.cancel())
  runtime.application.quit()
  await later()
  shell.openWindow()
  expect(done).toEqual(['relaunch --user-data-dir=/data'])
})

test('changes that are not saved keep Vellora running for as long as their person thinks', async () => {
  const { shell, runtime, windows, done, answer } = shellOver()
  shell.openWindow()
  runtime.application.quit()
  // The quit's question is still open, so this close shares it, and the page is asked only once.
  windows[0]?.close()
  await answer('asking')
  // Far beyond the two seconds the guard waits for a sign of life: 'asking' has stopped that
  // timer.
  await vi.advanceTimersByTimeAsync(60_000)
  await answer('stay')
  expect(windows[0]?.pushed).toEqual([[UNSAVED_CHANNELS.ask, { id: 1 }]])
  expect(done).toEqual(['load window 1', 'show window 1 focused'])
})

// The first row lets the guard's timer run out, the second releases the guard because the page is
// gone. Both end the question with leave to go.
test.each([
  ['does not answer', () => vi.advanceTimersByTimeAsync(2_000)],
  ['crashes meanwhile', async (crash: () => void) => crash()],
])('a window that %s cannot keep Vellora from quitting', async (_, end) => {
  const { shell, runtime, windows, done } = shellOver()
  shell.openWindow()
  runtime.application.quit()
  expect(done).not.toContain('quit')
  await end(() => windows[0]?.crash())
  await later()
  expect(done).toContain('quit')
})

test('long work under way is told once, however often a person quits', async () => {
  const end = [longWorkBegun('addon'), longWorkBegun('download')]
  // Button 1 is "Keep working", so no quit follows. The second quit joins the box that the first
  // one opened.
  const { runtime, done } = shellOver({ press: 1 })
  runtime.application.quit()
  runtime.application.quit()
  await later()
  // The counts belong to the module and outlive this shell. Work left counted would bring up the
  // question in later tests.
  for (const ended of end) ended()
  // Downloads come first although the add-on began earlier, since the order is that of
  // `LONG_WORK_KINDS`.
  expect(done).toEqual([
    'ask "Vellora is still working. Quit anyway?" "A Download is still being saved. It will be stopped before it is finished.\n' +
      'An Add-on is still being installed, updated or removed. It will be stopped before it is finished." Quit anyway / Keep working',
  ])
})

test('a page that crashes comes back three times within a minute, then a sentence says so', () => {
  const { shell, windows, done } = shellOver()
  shell.openWindow()
  // The crashes at 0, 10 and 20 seconds each reload the page, which makes four loads with the
  // first. The one at 30 finds three returns within the minute, so the window is destroyed and the
  // error shown.
  for (const seconds of [0, 10, 20, 30]) {
    vi.setSystemTime(seconds * 1_000)
    windows[0]?.crash()
  }
  shell.openWindow()
  // The return at 0 is now older than 60 seconds. Only those at 10 and 20 count, so the new
  // window's page may reload.
  vi.setSystemTime(61_000)
  windows[1]?.crash()
  expect(done.map(line => line.slice(0, 13))).toEqual([
    ...Array(4).fill('load window 1'),
    'error "Vellor',
    'load window 2',
    'load window 2',
  ])
})

test('Vellora does not go on where neither its window nor a box can show', async () => {
  const { shell, windows, done } = shellOver({ canShow: false })
  shell.openWindow()
  // The fourth crash has no reload left, and the error box cannot show either, so the shell quits
  // without asking.
  for (let times = 0; times < 4; times++) windows[0]?.crash()
  await later()
  expect(done.at(-1)).toBe('quit')
})

test('a page that crashes in the tray comes back when its window is opened', async () => {
  const { shell, windows, done, answer } = shellOver()
  shell.openWindow()
  windows[0]?.close()
  await answer('nothing')
  // A hidden window is destroyed rather than reloaded, so nothing is loaded until somebody opens
  // it again.
  windows[0]?.crash()
  expect(done).toEqual(['load window 1', 'hide window 1'])
  shell.openWindow()
  expect(done.at(-1)).toBe('load window 2')
})

test('the window shows nothing but its own page, and knows its language', () => {
  const { shell, windows } = shellOver()
  shell.openWindow()
  const { mayShow, pageArguments } = windows[0]?.settings ?? {}
  const address = 'https://app.vellora.localhost/'
  expect(mayShow?.({ address, isMainFrame: true })).toBe(true)
  expect(mayShow?.({ address: `${address}?next`, isMainFrame: true })).toBe(false)
  expect(mayShow?.({ address, isMainFrame: false })).toBe(false)
  expect(pageArguments).toEqual(['--vellora-language=he'])
})
