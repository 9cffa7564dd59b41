/*
 * Drives `startUpdates` with fake timers and a fake updater and shell. `emit` plays the updater's
 * events, `hide` tells that the window was hidden, and changes to `now` are seen at the next call,
 * because the fakes read it each time. `done` records the order of effects, where "mark" before
 * "install" means a restart that the person asked for.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createListeners } from '../../base/listeners.ts'
import type { UpdateEvent } from '../../runtime/runtime.ts'
import type { StatusItem } from '../shell/shell-menus.ts'
import { POSTS_WAIT_MS, startUpdates } from './updates.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const READY = { kind: 'downloaded', version: '2.0.0' } as const

function updatesWhere(given = {}) {
  const now = { isShown: true, posts: 0, longWork: false, mayLeave: true, installOnQuit: false, ...given }
  const events = createListeners<[UpdateEvent]>()
  const hidden = createListeners()
  const done: string[] = []
  const items: StatusItem[] = []
  const check = vi.fn(async () => false)
  const updates = startUpdates({
    updater: {
      // Copies the setting into `now`, where the last test reads it.
      setUp: ({ installOnQuit }) => Object.assign(now, { installOnQuit }),
      check,
      on: events.add,
      isSigned: () => false,
      quitAndInstall: () => done.push('install'),
    },
    shell: {
      isWindowShown: () => now.isShown,
      onWindowHidden: hidden.add,
      setStatusItem: item => items.push(item),
      confirmLeave: async () => now.mayLeave,
    },
    version: '1.0.0',
    postsBeingMade: () => now.posts,
    longWorkGoing: () => now.longWork,
    logger: console,
    onAskedRestart: () => done.push('mark'),
  })
  return { updates, now, done, items, check, emit: events.emit, hide: hidden.emit }
}

test('it looks 30 seconds after the start, 15 minutes after a failure, and else every 4 hours', async () => {
  const { check } = updatesWhere()
  // Only the first look fails. The later ones answer false, which leads to the four-hour wait.
  check.mockRejectedValueOnce(new Error('offline'))
  // The index is the number of looks made so far. In the second round one look has happened, and
  // the second must come at exactly 15 minutes, not a millisecond sooner.
  for (const [looks, ms] of [30_000, 15 * 60_000, 4 * 3_600_000].entries()) {
    await vi.advanceTimersByTimeAsync(ms - 1)
    expect(check).toHaveBeenCalledTimes(looks)
    await vi.advanceTimersByTimeAsync(1)
    expect(check).toHaveBeenCalledTimes(looks + 1)
  }
})

test('the menu follows the download, and a ready update outlasts failures and its own announcement', async () => {
  const { emit, items, done } = updatesWhere()
  const available = { ...READY, kind: 'available' } as const
  // The first failure comes during the download and returns the menu to the plain version. The
  // second comes once the update is ready and changes nothing.
  for (const event of [available, { kind: 'failed' }, READY, available, { kind: 'failed' }] as const)
    emit(event)
  expect(items.map(({ label }) => label)).toEqual([
    'Version 1.0.0',
    'Downloading update 2.0.0…',
    'Version 1.0.0',
    ...Array(3).fill('Restart to update to 2.0.0'),
  ])
  // Pressed twice, yet the expected list holds one mark and one install.
  items.at(-1)?.restart?.()
  items.at(-1)?.restart?.()
  await vi.advanceTimersByTimeAsync(0)
  expect(done).toEqual(['mark', 'install'])
})

test.each([{ isShown: true }, { posts: 1 }, { longWork: true }])(
  'with %j an update waits until the window is next hidden with nothing at work',
  busy => {
    // `busy` comes last, so the first row turns `isShown` back to true while the other two keep
    // the window hidden.
    const { emit, hide, now, done } = updatesWhere({ isShown: false, ...busy })
    emit(READY)
    expect(done).toEqual([])
    Object.assign(now, { isShown: false, posts: 0, longWork: false })
    hide()
    // No "mark", because nobody asked for this restart and the new version need not open a window.
    expect(done).toEqual(['install'])
  },
)

test('an update that arrives in the tray installs at once', () => {
  const { emit, done } = updatesWhere({ isShown: false })
  emit(READY)
  expect(done).toEqual(['install'])
})

test('a version that was put off comes back on a look, and a newer one by itself', async () => {
  const { updates, emit } = updatesWhere()
  expect(await updates.accept()).toBe('not-ready')
  emit(READY)
  updates.decline()
  expect(updates.offer().asking).toBe(false)
  // The fake updater finds nothing new, but an update that is already ready counts as found, and a
  // look by the person brings back what was put off.
  expect(await updates.check()).toBe('found')
  expect(updates.offer().asking).toBe(true)
  updates.decline()
  // No look is needed here, since the version put off was 2.0.0.
  emit({ ...READY, version: '2.0.1' })
  expect(updates.offer()).toMatchObject({ asking: true, newVersion: '2.0.1' })
})

test.each([
  ['restarts', true, ['mark', 'install']],
  ['asks on its card again, when the person now stays', false, []],
])('an accepted update waits for the Posts, then %s', async (_, mayLeave, expected) => {
  const { updates, emit, now, done } = updatesWhere({ posts: 2, mayLeave: false })
  emit(READY)
  // The person chose to stay, so this acceptance does not count and has to be given again.
  expect(await updates.accept()).toBe('kept-editing')
  now.mayLeave = true
  expect(await updates.accept()).toBe('after-posts')
  // Ten waits pass with Posts still being made, so time alone does not force the restart.
  await vi.advanceTimersByTimeAsync(10 * POSTS_WAIT_MS)
  expect([updates.offer().waitingForPosts, done]).toEqual([true, []])

  Object.assign(now, { posts: 0, mayLeave })
  // The Posts are done, and the person is asked about leaving again. In the second row the answer
  // is to stay.
  await vi.advanceTimersByTimeAsync(POSTS_WAIT_MS)
  now.mayLeave = true
  // Leaving is allowed again, but one more wait must not install: a refusal ends the acceptance,
  // and only the card still asks.
  await vi.advanceTimersByTimeAsync(POSTS_WAIT_MS)
  expect([updates.offer().asking, done]).toEqual([true, expected])
})

// A ready update takes over the restart, so one restart serves both. One that is still downloading
// does not hold it up: the app's own restart runs, and installing on quit must be off.
test.each([
  ['downloaded', ['mark', 'install'], true],
  ['available', ['own restart'], false],
] as const)('a restart for another language with an update %s', async (kind, expected, installOnQuit) => {
  const { updates, emit, now, done } = updatesWhere()
  emit({ ...READY, kind })
  updates.restartApp(() => done.push('own restart'))
  // Advancing by zero lets the pending promises finish before the result is read.
  await vi.advanceTimersByTimeAsync(0)
  expect([done, now.installOnQuit]).toEqual([expected, installOnQuit])
})
