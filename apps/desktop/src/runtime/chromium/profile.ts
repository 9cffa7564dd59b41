import { mkdtempSync, readlinkSync, rmSync } from 'node:fs'
import { hostname, tmpdir } from 'node:os'
import { join } from 'node:path'
import { discard } from '../../files/move-and-remove.ts'

export type Profile = {
  readonly folder: () => string
  /** To be called once no other Vellora can use the lasting folder. */
  readonly takeOver: () => void
  /** To be called once the browser has ended. */
  readonly discardPassing: () => Promise<void>
}

/**
 * Where the browser keeps its profile. Until the lasting one is ours alone, the browser of another Vellora may use it,
 * and would take our window for one of its own: an error box at start gets a passing profile.
 */
export function createProfile(lastingFolder: () => string): Profile {
  let isOurs = false
  let passing: string | undefined

  return {
    folder() {
      if (isOurs) return lastingFolder()
      passing ??= mkdtempSync(join(tmpdir(), 'vellora-profile-'))
      return passing
    },
    takeOver() {
      isOurs = true
      dropLockOfOtherName(lastingFolder())
    },
    async discardPassing() {
      if (passing) await discard(passing)
    },
  }
}

/**
 * The browser's lock is a link to "COMPUTER-PROCESS", and stays when the power goes. Once the computer has another name,
 * the browser would ask the person about that other computer, in place of our window.
 */
function dropLockOfOtherName(profile: string): void {
  const lock = join(profile, 'SingletonLock')
  try {
    if (readlinkSync(lock).replace(/-\d+$/, '') !== hostname()) rmSync(lock)
  } catch {
    // There is none, or the browser will say what is wrong with the folder.
  }
}
