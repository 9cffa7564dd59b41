/**
 * Virus scanners, indexers and OneDrive hold a new file for a moment, in which Windows lets nobody rename or delete it.
 * These wait for them.
 */
import { rename, rm } from 'node:fs/promises'
import { hasCode } from '../base/error-code.ts'
import { whenUnlocked } from './when-unlocked.ts'

/** Five seconds in all. */
const LOCKED_WAITS_MS: readonly number[] = [25, 50, 100, 200, ...Array(12).fill(400)]
/** Ten seconds. A program may go on writing into a folder while it ends. */
const REMOVED_WAITS_MS: readonly number[] = [...LOCKED_WAITS_MS, ...Array(13).fill(400)]

/** Renames a file or a folder. It takes the place of a file that is there. */
export async function moveOver(from: string, to: string, signal?: AbortSignal): Promise<void> {
  await whenUnlocked(() => rename(from, to), LOCKED_WAITS_MS, signal)
}

/** Removes a file, or a folder with all that is in it. A missing one is no failure. */
export async function remove(path: string): Promise<void> {
  // Node's own retries begin anew in each folder on the way: a file three deep would be waited for for hours.
  const removeOnce = () => rm(path, { recursive: true, force: true })
  await whenUnlocked(removeOnce, REMOVED_WAITS_MS, undefined, isHeld)
}

/** Removes what nobody needs any more. What stays all the same is no failure, and hides none. */
export async function discard(...paths: readonly string[]): Promise<void> {
  await Promise.allSettled(paths.map(remove))
}

function isHeld(error: unknown): boolean {
  return hasCode(error, 'EBUSY', 'EPERM', 'ENOTEMPTY', 'EMFILE', 'ENFILE')
}
