import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { readFileSync, statSync, writeFileSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { setTimeout as wait } from 'node:timers/promises'
import { fieldsOf, isText, isWholePositive, parsedJson } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import { inDataFolder, privateFolder } from './data-folder.ts'
import { isFormerLockHeld, takeFormerLock } from './former-lock.ts'

/** How long a first instance may be busy, at its own start for example. */
const ANSWER_WITHIN_MS = 10_000
const ASK_EVERY_MS = 50
const SILENCE_MS = 2_000

const LOCK_FILE = 'instance.lock'
const CONTACT_FILE = 'instance.json'
const SQLITE_BUSY = 5

/**
 * How to reach the running instance. Any program can find its port, or take that of one that is gone; the two texts
 * prove to each side that the other can read the data folder.
 */
type Contact = { readonly port: number; readonly question: string; readonly answer: string }

/** A lock would be released with its forgotten database. */
const locks: DatabaseSync[] = []

/**
 * Makes this process the only instance on a data folder, whichever path leads there, until it ends. Returns false when
 * another one is, after notifying it. Other accounts can neither take the lock nor notify: the folder is closed to them.
 */
export async function takeInstanceLock(
  dataFolder: string,
  onSecondInstance: () => void,
  answerWithinMs = ANSWER_WITHIN_MS,
): Promise<boolean> {
  privateFolder(dataFolder)
  const givesUpAt = performance.now() + answerWithinMs
  while (!inDataFolder(dataFolder, () => tryLock(join(dataFolder, LOCK_FILE)))) {
    if (await notifyFirstInstance(dataFolder)) return false
    if (performance.now() > givesUpAt) throw new Error(t(NO_ANSWER, { folder: dataFolder }))
    await wait(ASK_EVERY_MS)
  }
  if (!(await takeFormerLock(dataFolder))) {
    locks.pop()?.close()
    throw new Error(t(OLDER_RUNS))
  }
  const contact = await listen(onSecondInstance)
  inDataFolder(dataFolder, () =>
    writeFileSync(join(dataFolder, CONTACT_FILE), JSON.stringify(contact), { mode: 0o600 }),
  )
  return true
}

/**
 * Throws when an older Vellora runs on the folder. To be called once none of today does.
 *
 * @kept script/start says so before it builds anything.
 */
export async function refuseOlderInstance(dataFolder: string): Promise<void> {
  if (await isFormerLockHeld(dataFolder)) throw new Error(t(OLDER_RUNS))
}

/**
 * Throws when the instance that runs on the folder started before a time, at which its program was replaced.
 *
 * @kept script/start says so after an update.
 */
export function refuseInstanceFromBefore(dataFolder: string, changedAt: number): void {
  if (statSync(join(dataFolder, CONTACT_FILE)).mtimeMs < changedAt) throw new Error(t(OLDER_RUNS))
}

/**
 * Before a locked folder is deleted: Windows deletes none with an open file in it.
 *
 * @kept script/start deletes the demo's folder.
 */
export function releaseInstanceLocks(): void {
  for (const lock of locks.splice(0)) lock.close()
}

/** Notifies the running instance of another start. False when none runs, or none that answers. */
export function notifyFirstInstance(dataFolder: string): Promise<boolean> {
  const contact = readContact(join(dataFolder, CONTACT_FILE))
  if (!contact) return Promise.resolve(false)
  return new Promise(done => {
    let answer = ''
    const socket = connect(contact.port, '127.0.0.1', () => socket.write(contact.question))
    socket.setEncoding('utf8').on('data', text => {
      answer += text
      if (answer.length >= contact.answer.length) socket.destroy()
    })
    socket.setTimeout(SILENCE_MS, () => socket.destroy())
    socket.on('error', () => {})
    socket.on('close', () => done(answer === contact.answer))
  })
}

/**
 * The database stays empty. Its lock is the system's own, which ends with this process however that ends; Node has no
 * other way to one.
 */
function tryLock(file: string): boolean {
  const database = new DatabaseSync(file, { timeout: 0 })
  try {
    database.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE')
    locks.push(database)
    return true
  } catch (error) {
    database.close()
    if (fieldsOf(error).errcode === SQLITE_BUSY) return false
    throw error
  }
}

async function listen(onSecondInstance: () => void): Promise<Contact> {
  const [question, answer] = [randomUUID(), randomUUID()]
  const server = createServer(socket => {
    let asked = ''
    socket.setEncoding('utf8').on('data', text => {
      asked += text
      if (asked.length < question.length) return
      if (asked !== question) return socket.destroy()
      socket.end(answer)
      onSecondInstance()
    })
    socket.setTimeout(SILENCE_MS, () => socket.destroy())
    socket.on('error', () => {})
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return { port: Object(server.address()).port, question, answer }
}

function readContact(file: string): Contact | undefined {
  try {
    const { port, question, answer } = fieldsOf(parsedJson(readFileSync(file, 'utf8')))
    return isWholePositive(port) && isText(question) && isText(answer)
      ? { port, question, answer }
      : undefined
  } catch {
    return undefined
  }
}

const NO_ANSWER =
  'Another Vellora uses {folder} and does not answer. Restart this computer, then start Vellora again.'
const OLDER_RUNS =
  'An older Vellora still runs on this data. Quit it from its tray icon or with Ctrl+C in its terminal, then start again.'
