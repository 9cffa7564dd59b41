import { mkdir, readdir, rename, rm, rmdir, stat, unlink, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as waitFor } from 'node:timers/promises'
import { hasCode } from '../base/error-code.ts'

/** Releases the lock. */
export type FolderLock = () => Promise<void>

export type FolderLockSettings = {
  /** The age at which a lock counts as stale. Its owner renews it six times in that period. */
  readonly staleMs: number
  readonly pollMs: number
  /** Aborts the wait for the lock. */
  readonly signal?: AbortSignal
  /** Called each time another owner's lock is found, before its age is checked. */
  readonly afterLookingAtLock?: () => Promise<void> | void
}

const DEFAULT_STALE_MS = 30_000
const DEFAULT_POLL_MS = 100
const BEATS_PER_STALE = 6
const RENAME_TRIES = 25
const RENAME_WAIT_MS = 200

/** The owner file that older versions put into a lock. */
const OLD_MARK = 'owner.json'
const MARK = /^owner\.(\d+)\.[0-9a-f-]+\.(\d+)$/

/**
 * Acquires a lock that is shared between processes. The lock is a folder with a marker file that its owner keeps
 * renewing, so the lock of a killed process goes stale and can be taken over.
 */
export async function takeFolderLock(lockPath: string, settings: FolderLockSettings): Promise<FolderLock> {
  const newMark = markMaker()
  while (true) {
    settings.signal?.throwIfAborted()
    const found = await look(lockPath)
    const mark = newMark()
    if (found === 'nothing') {
      if (await makeLock(lockPath, mark)) return keepLock(lockPath, mark, newMark, settings.staleMs)
      continue
    }
    await settings.afterLookingAtLock?.()
    const outcome = await takeOver(lockPath, found, mark, settings.staleMs)
    if (outcome === 'taken') return keepLock(lockPath, mark, newMark, settings.staleMs)
    if (outcome === 'held') await waitFor(settings.pollMs, undefined, { signal: settings.signal })
  }
}

/** Creates the lock atomically with this marker file; returns false when it exists already. */
export async function makeLock(lockPath: string, mark: string): Promise<boolean> {
  const building = `${lockPath}.${mark}`
  await mkdir(building)
  try {
    await writeFile(join(building, mark), '')
    for (let tries = 1; ; tries++) {
      const failure = await rename(building, lockPath).then(() => undefined, asError)
      if (!failure) return true
      if ((await look(lockPath)) !== 'nothing') return false
      if (tries === RENAME_TRIES) throw failure
      await waitFor(RENAME_WAIT_MS)
    }
  } finally {
    await rm(building, { recursive: true, force: true }).catch(() => {})
  }
}

/** Runs `work` under the lock at a path, or unlocked when the lock cannot be acquired. */
export async function withFileLock<Result>(
  path: string,
  work: () => Promise<Result>,
  settings: Partial<Omit<FolderLockSettings, 'signal'>> = {},
): Promise<Result> {
  const release = await takeFolderLock(path, {
    staleMs: DEFAULT_STALE_MS,
    pollMs: DEFAULT_POLL_MS,
    ...settings,
  }).catch(() => undefined)
  try {
    return await work()
  } finally {
    await release?.()
  }
}

type Found = 'nothing' | 'a file' | readonly string[]

async function look(lockPath: string): Promise<Found> {
  try {
    return await readdir(lockPath)
  } catch (error) {
    if (hasCode(error, 'ENOENT')) return 'nothing'
    if (hasCode(error, 'ENOTDIR')) return 'a file'
    throw error
  }
}

/** Takes over or removes a stale lock; `held` means that the caller must keep waiting. */
async function takeOver(
  lockPath: string,
  found: Exclude<Found, 'nothing'>,
  newMark: string,
  staleMs: number,
): Promise<'taken' | 'cleared' | 'held'> {
  if (found === 'a file') {
    return (await isOlderThan(lockPath, staleMs)) ? clearing(unlink(lockPath)) : 'held'
  }
  const mark = found.find(name => MARK.test(name))
  if (mark !== undefined) {
    if (isFresh(mark, staleMs)) return 'held'
    const isMine = await unlessMissing(rename(join(lockPath, mark), join(lockPath, newMark)))
    return isMine ? 'taken' : 'cleared'
  }
  if (found.length > 0 && !(await isOlderThan(lockPath, staleMs))) return 'held'
  await unlessMissing(unlink(join(lockPath, OLD_MARK)))
  return clearing(rmdir(lockPath))
}

/** A lock that cannot be removed, such as one with a foreign file in it, counts as held. */
function clearing(removal: Promise<void>): Promise<'cleared' | 'held'> {
  return removal.then(
    () => 'cleared',
    error => (hasCode(error, 'ENOENT') ? 'cleared' : 'held'),
  )
}

/** Renews the mark until the lock is released. */
function keepLock(lockPath: string, taken: string, newMark: () => string, staleMs: number): FolderLock {
  let mark = taken
  let renewal = Promise.resolve()

  async function renew() {
    const next = newMark()
    await rename(join(lockPath, mark), join(lockPath, next))
    mark = next
  }

  const beat = setInterval(() => {
    // Renewing fails when the lock was taken over, for example while this computer slept.
    renewal = renewal.then(renew).catch(() => {})
  }, staleMs / BEATS_PER_STALE)
  beat.unref()

  return async () => {
    clearInterval(beat)
    await renewal
    await unlink(join(lockPath, mark)).catch(() => {})
    // Fails, as it should, when another owner's marker file is in the folder.
    await rmdir(lockPath).catch(() => {})
  }
}

function markMaker(): () => string {
  const take = crypto.randomUUID()
  return () => `owner.${process.pid}.${take}.${Date.now()}`
}

function isFresh(mark: string, staleMs: number): boolean {
  const [, processId, renewedAt] = MARK.exec(mark) ?? []
  return isRunning(Number(processId)) && Date.now() - Number(renewedAt) <= staleMs
}

export function isRunning(processId: number): boolean {
  try {
    return process.kill(processId, 0)
  } catch (error) {
    return hasCode(error, 'EPERM')
  }
}

async function isOlderThan(path: string, ageMs: number): Promise<boolean> {
  const madeAt = await stat(path).then(
    ({ mtimeMs }) => mtimeMs,
    () => undefined,
  )
  return madeAt === undefined || Date.now() - madeAt > ageMs
}

/** False when the file that was to be changed is not there. */
async function unlessMissing(change: Promise<void>): Promise<boolean> {
  try {
    await change
    return true
  } catch (error) {
    if (hasCode(error, 'ENOENT')) return false
    throw error
  }
}

function asError(error: unknown): Error {
  return error instanceof Error ? error : new Error(String(error))
}
