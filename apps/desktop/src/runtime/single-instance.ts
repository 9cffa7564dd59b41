import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir, userInfo } from 'node:os'
import { join, resolve } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type { Remove } from '../base/listeners.ts'
import type { OperatingSystem } from './runtime.ts'

/** How long a first instance that hangs keeps a second one waiting. */
const ANSWER_WITHIN_MS = 2_000
const TRIES = 5

export type InstancePlace = { readonly platform: OperatingSystem; readonly dataFolder: string }

/**
 * One instance for a person and a data folder. The lock is a listening socket, which the system lets go however
 * its process ends. Returns `undefined` when another instance holds it, after notifying that one.
 */
export async function takeInstanceLock(
  place: InstancePlace,
  onSecondInstance: () => void,
): Promise<Remove | undefined> {
  const address = lockAddress(place)
  for (let tried = 1; ; tried++) {
    const letGo = await listen(address, onSecondInstance)
    if (letGo) return letGo
    if (await notify(address)) return undefined
    if (tried === TRIES)
      throw new Error(`Vellora could not tell whether it is running already: ${address.trim()}`)
    // It ended just now, or, on macOS, left its socket file behind.
    if (place.platform === 'darwin') rmSync(address, { force: true })
    await wait(50)
  }
}

/**
 * Notifies the running instance of another start. False when none runs.
 * @kept script/start calls it.
 */
export function notifyFirstInstance(place: InstancePlace): Promise<boolean> {
  return notify(lockAddress(place))
}

function lockAddress({ platform, dataFolder }: InstancePlace): string {
  const owner = `${userInfo().username}\n${resolve(dataFolder)}`
  const name = `vellora-${createHash('sha256').update(owner).digest('hex').slice(0, 24)}`
  const addresses: Record<OperatingSystem, string> = {
    linux: `\0${name}`,
    win32: `\\\\.\\pipe\\${name}`,
    darwin: join(tmpdir(), `${name}.sock`),
  }
  return addresses[platform]
}

function listen(address: string, onSecondInstance: () => void): Promise<Remove | undefined> {
  return new Promise((done, fail) => {
    const server = createServer(socket => {
      socket.on('error', () => {})
      socket.end()
      onSecondInstance()
    })
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? done(undefined) : fail(error),
    )
    server.listen(address, () => done(() => server.close()))
  })
}

function notify(address: string): Promise<boolean> {
  return new Promise(done => {
    let isThere = false
    const socket = connect(address, () => {
      isThere = true
    })
    socket.setTimeout(ANSWER_WITHIN_MS, () => socket.destroy())
    // An instance that exits before it has read the message ends up here too.
    socket.on('error', () => {
      isThere = false
    })
    socket.on('close', () => done(isThere))
    socket.resume()
  })
}
