/*
 * Drives the credential store through a fixture script that runs in a fresh process for each
 * session. The steps go in as command-line arguments, and the answers come back as a JSON array on
 * its output. On Linux a keyring wrapper starts the fixture and is given one temporary folder
 * shared by the sessions, so a later session can read what an earlier one stored. The last test
 * starts the fixture without that wrapper.
 */
import { execFile } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { afterAll, expect, test } from 'vitest'

/** Elsewhere the store is the person's own. */
const isLinux = process.platform === 'linux'
const folder = mkdtempSync(join(tmpdir(), 'vellora-credentials-'))
const withKeyring = fileURLToPath(new URL('../../../../script/with-keyring', import.meta.url))
const fixture = fileURLToPath(new URL('fixtures/credentials.ts', import.meta.url))

afterAll(() => rmSync(folder, { recursive: true, force: true }))

async function inSession(...steps: string[]): Promise<readonly unknown[]> {
  const env = { ...process.env, VELLORA_KEYRING_FOLDER: folder }
  // With the wrapper, Node, the fixture and the steps become its arguments; elsewhere Node itself
  // is the program.
  const [program = '', ...args] = [...(isLinux ? [withKeyring] : []), process.execPath, fixture, ...steps]
  const { stdout } = await promisify(execFile)(program, args, { env })
  return JSON.parse(stdout)
}

test('a secret outlives the session that stored it, and is gone when it was removed', async () => {
  // Each of these letters takes two bytes in UTF-8, so the secret is 2,000 bytes long.
  const secret = 'ש'.repeat(1_000)
  expect(await inSession('read', `write ${secret}`, 'read')).toEqual([null, null, secret])
  // The second remove finds nothing and must still succeed.
  expect(await inSession('read', 'remove', 'remove', 'read')).toEqual([secret, null, null, null])
})

test.runIf(isLinux)(
  'any number of calls share one connection, and a store that was started anew is connected to again',
  async () => {
    const steps = ['sockets', 'write held', ...Array<string>(20).fill('read'), 'read-together 20', 'sockets']
    const given = await inSession(...steps, 'crash-store', 'unlock-store', 'read', 'remove')
    // These are the answers of read-together, sockets, read and remove; crash-store and
    // unlock-store add none. The 41 calls between the two counts may add one socket only.
    expect(given.slice(-4)).toEqual([['held'], Number(given[0]) + 1, 'held', null])
  },
)

test.runIf(isLinux)(
  'calls to a store that stays locked all end, and it counts as refused until it is opened',
  async () => {
    const locked = ['write held', 'crash-store', 'read-together 8', 'refused']
    const given = await inSession(...locked, 'crash-store', 'unlock-store', 'read', 'refused')
    // One message stands for all eight reads.
    const dismissed = [expect.stringContaining('unlock prompt was dismissed')]
    expect(given).toEqual([null, dismissed, true, 'held', false])
  },
)

test.runIf(isLinux)('without a credential store every call fails', async () => {
  const env = { ...process.env, DBUS_SESSION_BUS_ADDRESS: 'unix:path=/nowhere' }
  const failing = promisify(execFile)(process.execPath, [fixture, 'write x'], { env })
  await expect(failing).rejects.toThrow(/Platform failure|secure storage/i)
})
