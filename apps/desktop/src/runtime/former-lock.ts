/**
 * The lock of every Vellora from before 28 December 2026: a listening socket named after the person and the data
 * folder. One that still runs after an update knows no other. Windows had none of them yet. It may go once nobody runs or
 * starts one any more: in March 2027.
 */

import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, readlinkSync, rmSync, statSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir, userInfo } from 'node:os'
import { join, resolve } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { THIS_SYSTEM } from './this-system.ts'

/** How long a Vellora that is ending may still hold it. */
const ENDS_WITHIN_MS = 1_000
const ASK_EVERY_MS = 50
const SILENCE_MS = 2_000

/**
 * Takes the former lock until this process ends, so that an older Vellora that is started meanwhile finds it taken.
 * Returns false when one runs. Programs of other accounts can take such a name, and keep nobody from starting.
 */
export async function takeFormerLock(dataFolder: string): Promise<boolean> {
  const address = formerAddress(dataFolder)
  const givesUpAt = performance.now() + ENDS_WITHIN_MS
  while (address !== undefined && !(await listen(address))) {
    const isOurs = await isHeldByUs(address)
    if (performance.now() > givesUpAt) return !isOurs
    // A socket file outlives a process that was killed.
    if (!isOurs && isFile(address)) attempt(() => rmSync(address), undefined)
    await wait(ASK_EVERY_MS)
  }
  return true
}

/** Whether a Vellora of this account holds the former lock. One of today that runs does so, too. */
export async function isFormerLockHeld(dataFolder: string): Promise<boolean> {
  const address = formerAddress(dataFolder)
  return address !== undefined && isHeldByUs(address)
}

function formerAddress(dataFolder: string): string | undefined {
  const person = attempt(() => userInfo().username, undefined)
  if (THIS_SYSTEM === 'win32' || person === undefined) return undefined
  const owner = `${person}\n${resolve(dataFolder)}`
  const name = `vellora-${createHash('sha256').update(owner).digest('hex').slice(0, 24)}`
  return THIS_SYSTEM === 'darwin' ? join(tmpdir(), `${name}.sock`) : `\0${name}`
}

function isFile(address: string): boolean {
  return !address.startsWith('\0')
}

/** Whoever asks learns that somebody is there, and no more: on Linux it may be another account. */
function listen(address: string): Promise<boolean> {
  return new Promise(done => {
    const server = createServer(socket => socket.on('error', () => {}).destroy())
    server.on('error', () => done(false))
    server.listen(address, () => done(true)).unref()
  })
}

async function isHeldByUs(address: string): Promise<boolean> {
  return isFile(address) ? isOurs(address) && (await answers(address)) : isSocketOfUs(address.slice(1))
}

function answers(address: string): Promise<boolean> {
  return new Promise(done => {
    const socket = connect(address, () => socket.destroy())
    socket.setTimeout(SILENCE_MS, () => socket.destroy())
    socket.on('error', () => done(false)).on('close', () => done(true))
  })
}

/** The system lists every socket, and shows the open files of our own processes. */
function isSocketOfUs(name: string): boolean {
  const listening = new RegExp(`^(?:\\S+ +){3}00010000 (?:\\S+ +){2}(\\d+) @${name}$`, 'm')
  const number = listening.exec(attempt(() => readFileSync('/proc/net/unix', 'utf8'), ''))?.[1]
  if (number === undefined) return false
  const processes = readdirSync('/proc').filter(name => /^\d+$/.test(name) && isOurs(`/proc/${name}`))
  return processes.some(id => openFiles(`/proc/${id}/fd`).includes(`socket:[${number}]`))
}

function openFiles(folder: string): readonly string[] {
  return attempt(() => readdirSync(folder), []).map(name =>
    attempt(() => readlinkSync(join(folder, name)), ''),
  )
}

function isOurs(path: string): boolean {
  return attempt(() => statSync(path).uid === process.getuid?.(), false)
}

/** Processes and their files may go while they are looked at. */
function attempt<Value>(work: () => Value, otherwise: Value): Value {
  try {
    return work()
  } catch {
    return otherwise
  }
}
