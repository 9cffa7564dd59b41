import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'

const MAIN = join(import.meta.dirname, 'main.ts')
const SIGN_IN = { login: 'noa', password: 'a demo password', computerName: 'Studio' }

test('what was stored is there after the service was killed, and it ends with its parent', async () => {
  const data = newFolder()
  const first = await start(data, '--demo')
  const signedIn = await post(`${first.address}/sessions`, SIGN_IN)
  expect(signedIn.status).toBe(201)
  const { token } = await signedIn.json()
  first.service.kill('SIGKILL')
  await first.ended

  const second = await start(data, '--with-parent')
  const home = await fetch(`${second.address}/home`, { headers: { authorization: `Bearer ${token}` } })
  expect(await home.json()).toMatchObject({ pages: [{ name: 'Hollow Bakery' }, {}, {}] })
  second.service.stdin.end()
  expect(await second.ended).toEqual([0, null])
})

test('a port or a folder in use, and damaged data, are told in one sentence', async () => {
  const data = newFolder()
  const { address } = await start(data)
  const port = new URL(address).port
  const damaged = newFolder()
  writeFileSync(join(damaged, 'service.sqlite'), 'no database')
  const cases = [
    [['--data', newFolder(), '--port', port], `Port ${port} is in use: another program answers there.\n`],
    [['--data', data], `Another online service uses the data in ${data}.\n`],
    [
      ['--data', damaged],
      `The online service's data in ${damaged} is damaged. Move that folder away to begin anew.\n`,
    ],
  ] as const
  for (const [options, sentence] of cases) {
    const service = run(options)
    const ended = once(service, 'exit')
    expect(await text(service.stderr)).toBe(sentence)
    expect(await ended).toEqual([1, null])
  }
})

async function start(data: string, ...options: readonly string[]) {
  const service = run(['--data', data, ...options])
  const ended = once(service, 'exit')
  const [line] = await Promise.race([once(service.stdout, 'data'), ended])
  return { service, ended, address: String(JSON.parse(String(line)).address) }
}

function run(options: readonly string[]) {
  const env = { ...process.env, VELLORA_DEMO_PASSWORD: SIGN_IN.password }
  const service = spawn(process.execPath, [MAIN, ...options], { env })
  onTestFinished(() => void service.kill('SIGKILL'))
  return service
}

function post(url: string, body: unknown): Promise<Response> {
  return fetch(url, {
    method: 'POST',
    body: JSON.stringify(body),
    headers: { 'content-type': 'application/json' },
  })
}

function newFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'vellora-online-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}
