/*
 * Runs the updater against a feed from the fixtures, with a temporary folder and a mocked
 * application. `updaterOn` builds one updater as version 1.9.0 and gives back `outcome`, which
 * checks once and waits for the event that closes it. The tests cover a download kept over two
 * runs, releases that must not be installed, and a build without a feed.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startFeed } from './fixtures/feed.ts'
import type { UpdateFeed } from './release.ts'
import { createUpdater } from './updater.ts'

const logger = { info() {}, warn() {}, error() {} }

function updaterOn(feed: UpdateFeed | undefined, folder = mkdtempSync(join(tmpdir(), 'vellora-updates-'))) {
  // Two updaters may share a folder, so this can run twice for it; `force` lets the second removal
  // find nothing.
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  const application = {
    arguments: ['node', '--hidden', '--user-data-dir=/x'],
    quit: vi.fn(),
    relaunch: vi.fn(),
  }
  const updater = createUpdater({
    feed,
    version: '1.9.0',
    folder: () => folder,
    fetch,
    application: () => application,
  })
  updater.setUp({ logger, installOnQuit: true })
  /** Looks, and returns the event that ends the look or its download. */
  function outcome() {
    // Listens before the check starts, since "none" and "failed" are emitted before `check`
    // settles. A rejected check still leads to the event.
    const end = new Promise(resolve => updater.on(({ kind }) => kind !== 'available' && resolve(kind)))
    return updater.check().then(
      () => end,
      () => end,
    )
  }
  return { updater, application, folder, outcome }
}

test('a signed newer version is downloaded once, also over two runs, and installs at the end', async () => {
  const feed = await startFeed()
  // Newer than 1.9.0 only when the parts are compared as numbers, 10 against 9; as plain text it
  // would sort before it.
  feed.publish('1.10.0', 'the installer')
  const { folder, outcome } = updaterOn(feed)
  expect(await outcome()).toBe('downloaded')
  // The same folder stands for the next run: the file there already has the right hash, so
  // "downloaded" comes without a second request.
  const { updater, application, ...nextRun } = updaterOn(feed, folder)
  expect(await nextRun.outcome()).toBe('downloaded')
  expect(feed.requests.filter(path => path === '/installer')).toHaveLength(1)
  expect(readFileSync(updater.installerAtEnd() ?? '', 'utf8')).toBe('the installer')

  // With `installOnQuit` off, a downloaded installer is held back until `quitAndInstall` asks for
  // it.
  updater.setUp({ logger, installOnQuit: false })
  expect(updater.installerAtEnd()).toBeUndefined()
  updater.quitAndInstall()
  expect(updater.installerAtEnd()).toBeDefined()
  expect(application.relaunch).toHaveBeenCalledWith(['--user-data-dir=/x', '--updated'])
})

test.each([
  ['the running version', '1.9.0', {}, 'none'],
  ['an older version', '1.8.12', {}, 'none'],
  ['an older version passed off as new', '1.8.0', { version: '2.0.0' }, 'failed'],
  ['a version that is a path', '2.0.0/../../x', {}, 'failed'],
  ['a release without its signature', '2.0.0', { signature: '' }, 'failed'],
  ['another file than the signed one', '2.0.0', { served: 'bad installer' }, 'failed'],
  ['a file that goes on too long', '2.0.0', { served: 'the installer and more' }, 'failed'],
  ['a file that is not there', '2.0.0', { file: 'gone' }, 'failed'],
])('%s is never installed', async (_, version, tampering, expected) => {
  const feed = await startFeed()
  feed.publish(version, 'the installer', tampering)
  const { updater, folder, outcome } = updaterOn(feed)
  expect(await outcome()).toBe(expected)
  expect(updater.installerAtEnd()).toBeUndefined()
  // Refused downloads must leave nothing behind, partial files included.
  expect(readdirSync(folder)).toEqual([])
})

test('without a feed there is no newer version', async () => {
  expect(await updaterOn(undefined).outcome()).toBe('none')
})
