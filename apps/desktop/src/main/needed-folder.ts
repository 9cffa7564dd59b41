import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { t } from '@vellora/records/core/words.ts'
import { hasCode } from '../base/error-code.ts'

/** The least free space that the browser and the settings need. */
const ROOM_BYTES = 1_000_000

/** Makes the data folder, and throws a sentence for the person when nothing can be written into it. */
export function neededFolder(folder: string): void {
  try {
    mkdirSync(folder, { recursive: true })
    tryWriting(join(folder, `${process.pid}.trial`))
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
