/** The note by which a process tells the others that it is fetching the speech model. */
import { mkdir, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { isNumber, isString } from '@vellora/records/core/parsed.ts'
import { by, optional, type Read, readerOf } from '@vellora/records/core/shape.ts'
import { hasCode } from '../../base/error-code.ts'
import { isRunning } from '../../files/folder-lock.ts'
import { tryReadJson } from '../../files/json-file.ts'
import { discard } from '../../files/move-and-remove.ts'
import type { FetchProgress } from './fetch-speech-model.ts'

const readWritten = readerOf({
  pid: isNumber,
  updatedAt: isNumber,
  progress: optional(by(readerOf({ percent: isNumber, done: isString, total: isString }))),
})
type Note = Read<typeof readWritten>
type Claim = { readonly update: (progress: FetchProgress) => void; readonly release: () => Promise<void> }

const NOTE_FILE = 'speech-model.json'
/** A note that stays unreadable this long is not being written: a crash cut it short. */
const BROKEN_AFTER_MS = 30_000

export async function readNote(home: string): Promise<Note | undefined> {
  return readWritten(await tryReadJson(join(home, NOTE_FILE)))
}

export function isLive({ pid, updatedAt }: Note, staleMs: number): boolean {
  return pid !== process.pid && isRunning(pid) && Date.now() - updatedAt <= staleMs
}

export async function removeNote(home: string): Promise<void> {
  await discard(join(home, NOTE_FILE))
}

/** Returns `undefined` when another process has the note. Where none can be written, the fetch goes on without. */
export async function claimNote(home: string): Promise<Claim | undefined> {
  const file = join(home, NOTE_FILE)
  const text = (progress?: FetchProgress) =>
    JSON.stringify({ pid: process.pid, updatedAt: Date.now(), progress })
  await mkdir(home, { recursive: true }).catch(() => {})
  if (await isBroken(home)) await removeNote(home)
  try {
    await writeFile(file, text(), { flag: 'wx' })
  } catch (error) {
    if (hasCode(error, 'EEXIST')) return undefined
  }
  let writing = Promise.resolve()
  return {
    update(progress) {
      writing = writing.then(() => writeFile(file, text(progress))).catch(() => {})
    },
    // After the last rewrite, which would otherwise bring the note back.
    release: () => writing.then(() => removeNote(home)),
  }
}

async function isBroken(home: string): Promise<boolean> {
  const entry = await stat(join(home, NOTE_FILE)).catch(() => undefined)
  return entry !== undefined && Date.now() - entry.mtimeMs > BROKEN_AFTER_MS && !(await readNote(home))
}
