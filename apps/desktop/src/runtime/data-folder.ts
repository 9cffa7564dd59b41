import { chmodSync, mkdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { t } from '@vellora/records/core/words.ts'
import { hasCode } from '../base/error-code.ts'

/** The least free space that the browser and the settings need. */
const ROOM_BYTES = 1_000_000

/** Set on folders that accounts share, such as the temporary one. */
const STICKY = 0o1000
const FOR_OTHERS = 0o077

/** Makes the data folder, and throws a sentence for the person when nothing can be written into it. */
export function neededFolder(folder: string): void {
  inDataFolder(folder, () => {
    mkdirSync(folder, { recursive: true })
    tryWriting(join(folder, `${process.pid}.trial`))
  })
}

/** Makes a folder that other accounts of the computer can't enter, or closes it to them. */
export function privateFolder(folder: string): void {
  inDataFolder(folder, () => mkdirSync(folder, { recursive: true, mode: 0o700 }))
  const { mode, uid } = statSync(folder)
  if (uid !== process.getuid?.() || mode & STICKY || !(mode & FOR_OTHERS)) return
  try {
    chmodSync(folder, 0o700)
  } catch {
    // A memory stick knows no accounts.
  }
}

/** Runs work that writes in the data folder. Its failure becomes a sentence for the person. */
export function inDataFolder<Result>(folder: string, work: () => Result): Result {
  try {
    return work()
  } catch (cause) {
    throw new Error(t(hasCode(cause, 'ENOSPC', 'EDQUOT') ? FULL : CLOSED, { folder }), { cause })
  }
}

function tryWriting(file: string): void {
  try {
    writeFileSync(file, Buffer.alloc(ROOM_BYTES))
  } finally {
    rmSync(file, { force: true })
  }
}

const FULL = 'There is no room left on the disk for {folder}. Free some space, then start Vellora again.'
const CLOSED =
  'Vellora cannot write in {folder}. Make that a folder you may change, then start Vellora again.'
