import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'
import { openStore } from './base/database.ts'

const MAIN = join(import.meta.dirname, 'main.ts')
const SIGN_IN = { login: 'noa', password: 'a demo password', computerName: 'Studio' }
const NEWER_DATA = 'This data was used by a newer Vellora. Update first.\n'

test('what was stored is there after the service was killed, and it ends with its parent', async () => {
  const data = newFolder()
  const first = await start(data, '--demo')
  const signedIn = await post(`${first.address}/sessions`, SIGN_IN)
  expect(signedIn.status).toBe(201)
  const { token } = await signedIn.json()
  first.service.kill('SIGKILL')
  await first.ended

  const second = await start(data, '--with-parent')
  // A terminal's Ctrl+C is the parent's to answer. On Windows this would be no such press, but the end.
  if (process.platform !== 'win32') second.service.kill('SIGINT')
  const home = await fetch(`${second.address}/home`, { headers: { authorization: `Bearer ${token}` } })
  expect(await home.json()).toMatchObject({ pages: [{ name: 'Hollow Bakery' }, {}, {}] })
  second.service.stdin.end()
  expect(await second.ended).toEqual([0, null])
})

test('a service is found where it was before, or says where it went', async () => {
  const data = newFolder()
  const first = await start(data)
  first.service.kill()
  await first.ended
  const again = await start(data)
  expect(again.address).toBe(first.address)
  again.service.kill()
  await again.ended

  const { port } = new URL(first.address)
  const other = createServer().listen(Number(port), '127.0.0.1')
  onTestFinished(() => void other.close())
  await once(other, 'listening')
  const moved = await start(data)
  expect(moved.address).not.toBe(first.address)
  const said = await once(moved.service.stderr, 'data')
  expect(String(said)).toContain(
    `Port ${port} is taken by another program, so the online service is at port ${new URL(moved.address).port}`,
  )
})

test('a service starts with a damaged port and settings, and names both files', async () => {
  const data = newFolder()
  writeFileSync(join(data, 'port'), '27')
  writeFileSync(join(data, 'settings.json'), '{"signUpOpen": tr')
  // Without a database, a port would say that there was one.
  openStore(join(data, 'service.sqlite'), [{ area: 'session', scripts: [] }]).close()
  const { address, service } = await start(data)
  service.kill()
  const said = await text(service.stderr)
  const port = new URL(address).port
  expect(said).toContain(
    `${join(data, 'port')} was damaged, so the online service is at port ${port} from now on.`,
  )
  expect(said).toContain(`${join(data, 'settings.json')} is damaged`)
})

/** Its limit on the size of files is Linux's. */
test.runIf(process.platform === 'linux')(
  'on a full disk the service says so, and what it stores afterwards is on the disk',
  async () => {
    const data = newFolder()
    const { address, service, ended } = await start(data, '--demo')
    const { token } = await (await post(`${address}/sessions`, SIGN_IN)).json()
    const authorization = `Bearer ${token}`
    const read = async (path: string) => (await fetch(address + path, { headers: { authorization } })).json()
    const { pages } = await read('/home')
    const { folders } = await read(`/pages/${pages[0].id}/library`)
    const song = { folderId: folders[0].id, name: 'Song', type: 'audio', size: 4e6 }
    const { upload } = await (
      await post(`${address}/pages/${pages[0].id}/assets`, song, { authorization })
    ).json()

    const write = async (username: string) => {
      const newcomer = { username, email: `${username}@example.com`, password: SIGN_IN.password }
      const sendSong = fetch(upload.parts[0].url, { method: 'PUT', body: new Uint8Array(song.size) })
      return [(await post(`${address}/users`, newcomer)).status, (await sendSong).status]
    }
    limitFiles(service, '0')
    // The log may lie on the same disk.
    service.stderr.destroy()
    for (const username of ['ava', 'ben']) expect(await write(username)).toEqual([507, 507])
    expect((await read('/home')).pages).toHaveLength(3)
    const inBrowser = { accept: 'text/html,*/*', 'accept-language': 'he' }
    const page = await post(`${address}/forgot-password`, { login: 'noa' }, inBrowser)
    expect([page.status, await page.text()]).toEqual([507, expect.stringContaining('<h1>משהו השתבש</h1>')])
    limitFiles(service, 'unlimited')
    expect(await write('eli')).toEqual([202, 200])
    service.kill('SIGKILL')
    await ended

    const again = await start(data)
    const signIn = (login: string) => post(`${again.address}/sessions`, { ...SIGN_IN, login })
    expect([(await signIn('ava')).status, (await signIn('eli')).status]).toEqual([401, 403])
  },
)

test('a port or a folder in use, and damaged or newer data, are told in one sentence', async () => {
  const data = newFolder()
  const { address } = await start(data)
  const port = new URL(address).port
  const damaged = newFolder()
  writeFileSync(join(damaged, 'service.sqlite'), 'no database')
  const unsigned = newFolder()
  writeFileSync(join(unsigned, 'certificate.pem'), '-----BEGIN PRIVATE KEY-----\nMIG')
  const cases = [
    [['--data', newFolder(), '--port', port], `Port ${port} is in use: another program answers there.\n`],
    [['--data', data], `Another online service uses the data in ${data}.\n`],
    [
      ['--data', damaged],
      `The online service's data in ${damaged} is damaged. Move that folder away to begin anew.\n`,
    ],
    [
      ['--data', unsigned],
      `The online service's certificate, ${join(unsigned, 'certificate.pem')}, is damaged. Put it back from a backup, or move it away: then it gets a new one, and others who joined start Vellora with the new address.\n`,
    ],
    [['--data', dataAfter('stats', 20)], NEWER_DATA],
    [['--data', dataAfter('an area to come', 1)], NEWER_DATA],
  ] as const
  const told = cases.map(async ([options, sentence]) => {
    const service = run(options)
    const ended = once(service, 'exit')
    expect(await text(service.stderr)).toBe(sentence)
    expect(await ended).toEqual([1, null])
  })
  await Promise.all(told)
})

async function start(data: string, ...options: readonly string[]) {
  const service = run(['--data', data, ...options])
  const ended = once(service, 'exit')
  const [line] = await Promise.race([once(service.stdout, 'data'), ended])
  const { host } = new URL(JSON.parse(String(line)).address)
  return { service, ended, address: `http://${host}` }
}

function run(options: readonly string[]) {
  const env = { ...process.env, VELLORA_DEMO_PASSWORD: SIGN_IN.password }
  const service = spawn(process.execPath, [MAIN, ...options], { env })
  onTestFinished(() => void service.kill('SIGKILL'))
  return service
}

function post(url: string, body: unknown, headers = {}): Promise<Response> {
  return fetch(url, {
    method: 'POST',
    body: JSON.stringify(body),
    headers: { 'content-type': 'application/json', ...headers },
  })
}

/** Files that may not grow stand for a full disk. */
function limitFiles({ pid }: ChildProcess, bytes: string): void {
  execFileSync('prlimit', ['--pid', String(pid), `--fsize=${bytes}:unlimited`])
}

/** Data on which a service ran that knew more changes of it. */
function dataAfter(area: string, done: number): string {
  const data = newFolder()
  openStore(join(data, 'service.sqlite'), [{ area, scripts: Array(done).fill('') }]).close()
  return data
}

function newFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'vellora-online-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}
