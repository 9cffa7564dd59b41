/*
 * Exercises the lock on real temporary folders, within this process and against a child process.
 * The tests cover exclusion, renewal, takeover and the clearing of leftovers. Waits that are
 * expected to fail carry an abort signal, since `takeFolderLock` would otherwise keep polling.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, mkdtemp, readdir, rm, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { takeFolderLock, withFileLock } from './folder-lock.ts'

/**
 * At 600 ms an owner renews its mark every 100 ms, as there are six beats to a stale period.
 */
const QUICK = { staleMs: 600, pollMs: 5 }
const MODULE = new URL('folder-lock.ts', import.meta.url)

async function lockPath() {
  const folder = await mkdtemp(join(tmpdir(), 'folder-lock-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  // The lock itself is not created, and its parent is otherwise empty, so listing the parent shows
  // whatever a lock left behind.
  return join(folder, 'thing.lock')
}

/** Another process that runs a few lines with the lock's operations at hand. */
function runElsewhere(lines: string) {
  const script = `import { takeFolderLock } from ${JSON.stringify(MODULE)}\n${lines}`
  const child = spawn(process.execPath, ['--input-type=module', '--eval', script], {
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  onTestFinished(() => void child.kill('SIGKILL'))
  return child
}

test('many callers work one after another, and leave nothing behind', async () => {
  const path = await lockPath()
  let inside = 0
  let most = 0
  const works = Array.from({ length: 8 }, () =>
    withFileLock(
      path,
      async () => {
        // Counted before the first await, so two overlapping callers would raise `most` to 2.
        most = Math.max(most, ++inside)
        await new Promise(resolve => setTimeout(resolve, 3))
        inside--
      },
      QUICK,
    ),
  )
  await Promise.all(works)
  expect(most).toBe(1)
  expect(await readdir(join(path, '..'))).toEqual([])
})

test('the lock of a killed process is taken at once, that of a living one when it is released', async () => {
  const path = await lockPath()
  const settings = JSON.stringify({ staleMs: 60_000, pollMs: 5 })
  // The interval keeps the child alive: the lock's own renewal timer is unreferenced and would let
  // it exit.
  const holder = runElsewhere(
    `await takeFolderLock(${JSON.stringify(path)}, ${settings}); console.log('taken'); setInterval(() => {}, 1000)`,
  )
  await once(holder.stdout, 'data')
  // The stale time far exceeds the 100 ms of waiting, so the lock is refused because its owner is
  // alive and its mark is recent.
  const patience = { staleMs: 60_000, pollMs: 5, signal: AbortSignal.timeout(100) }
  await expect(takeFolderLock(path, patience)).rejects.toThrow()

  holder.kill('SIGKILL')
  await once(holder, 'exit')
  // The mark is still much younger than 60 seconds, so success within five shows that the dead
  // process id made it stale, not its age.
  const release = await takeFolderLock(path, {
    staleMs: 60_000,
    pollMs: 5,
    signal: AbortSignal.timeout(5_000),
  })
  await release()
  expect(await readdir(join(path, '..'))).toEqual([])
})

test('an owner keeps its lock for longer than the stale time', async () => {
  const path = await lockPath()
  const release = await takeFolderLock(path, QUICK)
  // Waiting 900 ms outlasts the 600 ms stale time, so the refusal depends on the owner's renewals.
  await expect(takeFolderLock(path, { ...QUICK, signal: AbortSignal.timeout(900) })).rejects.toThrow()
  await release()
})

test('an owner that lost its lock does not touch the new one', async () => {
  const path = await lockPath()
  // This owner would first renew after 10 seconds, so its mark stays unchanged during the test.
  const lose = await takeFolderLock(path, { staleMs: 60_000, pollMs: 5 })
  await new Promise(resolve => setTimeout(resolve, 20))
  // The caller's own `staleMs` decides: a mark about 20 ms old is stale against 10, even though
  // its process is running.
  const release = await takeFolderLock(path, { staleMs: 10, pollMs: 5 })
  // The old mark was renamed in the takeover, so unlinking it fails quietly, and the new owner's
  // mark keeps the folder from being removed.
  await lose()
  expect(await readdir(path)).toHaveLength(1)
  await release()
})

test.each([
  ['an empty folder', async (path: string) => void (await mkdir(path))],
  ['an old plain file', (path: string) => writeFile(path, '').then(() => age(path))],
  [
    'an old lock of an earlier version',
    async (path: string) => {
      await mkdir(path)
      await writeFile(join(path, 'owner.json'), '{}')
      // Must come last, because adding a file to the folder would make its modification time
      // recent again.
      await age(path)
    },
  ],
])('%s in the lock’s place is cleared away', async (_, leave) => {
  const path = await lockPath()
  await leave(path)
  const release = await takeFolderLock(path, { ...QUICK, signal: AbortSignal.timeout(2_000) })
  await release()
})

test('a folder with somebody’s file in it is waited on, and left alone', async () => {
  const path = await lockPath()
  await mkdir(path)
  await writeFile(join(path, 'letter.txt'), 'dear')
  // Ageing rules out freshness as the cause, leaving the foreign file, which makes `rmdir` fail.
  await age(path)
  await expect(takeFolderLock(path, { ...QUICK, signal: AbortSignal.timeout(50) })).rejects.toThrow()
  expect(await readdir(path)).toEqual(['letter.txt'])
})

test('work goes on without a lock that cannot be made', async () => {
  // The parent folders do not exist, so building the lock fails and the work runs unlocked.
  expect(await withFileLock('/nowhere/at/all.lock', async () => 'done')).toBe('done')
})

function age(path: string) {
  // One hour back, far beyond the 600 ms of `QUICK`.
  const longAgo = new Date(Date.now() - 3_600_000)
  return utimes(path, longAgo, longAgo)
}
