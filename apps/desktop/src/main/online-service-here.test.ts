import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import { createServer as createSecureServer } from 'node:https'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join as pathOf } from 'node:path'
import { certificateIn } from '@vellora/online-service/base/certificate.ts'
import { people } from '@vellora/online-service/domain/people/people.ts'
import { computers, startSession } from '@vellora/online-service/domain/people/sessions.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { startOnlineService } from '@vellora/online-service/service.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { readPhones } from '@vellora/records/people/phone.ts'
import { expect, onTestFinished, test } from 'vitest'
import { startBrowser } from '../../testing/journeys/browser.ts'
import { liveUrl } from '../session/live-socket.ts'
import { fetchByFingerprint, listenByFingerprint } from '../session/own-certificate.ts'
import { type BrowserPages, serveBrowserPages } from './browser-pages.ts'

type Ask = Awaited<ReturnType<typeof testService>>['ask']

const AUTHORIZATION = 'Bearer a-secret'
const JSON_HEADERS = { headers: { 'content-type': 'application/json' } }

test('whoever takes the port of the online service hears nothing, and the service is found again', async () => {
  const folder = temporaryFolder()
  const service = await startOnlineService({ dataFolder: folder, port: 0 })
  const port = Number(new URL(service.address).port)
  const call = fetchByFingerprint(fetch, false, { VELLORA_ONLINE_URL: service.secureAddress })
  const ask = () =>
    // Its links still say http.
    call(`${service.address}/session`, { headers: { authorization: AUTHORIZATION, connection: 'close' } })
  expect((await ask()).status).toBe(401)
  await service.stop()

  const heard: unknown[] = []
  const certificate = await certificateIn(pathOf(temporaryFolder(), 'certificate.pem'))
  for (const intruder of [createServer(), createSecureServer({ key: certificate, cert: certificate })]) {
    intruder.on('request', (request, response) => {
      heard.push(request.headers)
      response.end('{}')
    })
    await new Promise<void>(resolve => intruder.listen(port, '127.0.0.1', resolve))
    await expect(ask()).rejects.toThrow()
    const newcomer = fetchByFingerprint(fetch, false, { VELLORA_ONLINE_URL: service.secureAddress })
    await expect(newcomer(service.address)).rejects.toThrow()
    intruder.closeAllConnections()
    await new Promise(resolve => intruder.close(resolve))
  }
  expect(heard).toEqual([])

  const again = await startOnlineService({ dataFolder: folder, port })
  onTestFinished(again.stop)
  expect((await ask()).status).toBe(401)
})

test("the online service's certificate counts for no other server, and its live sockets open by it", async () => {
  const { address, secureAddress, dataFolder, join, makePage } = await testService()
  const environment = { VELLORA_ONLINE_URL: secureAddress }
  const call = fetchByFingerprint(fetch, false, environment)
  expect((await call(`${address}/session`)).status).toBe(401)
  const noa = join('noa')
  const live = liveUrl(new URL(secureAddress).origin, await makePage(noa, 'Bakery'))
  await new Promise<void>((onOpen, fail) => {
    const onClose = () => fail(new Error('It did not open.'))
    const socket = listenByFingerprint(false, environment)(live, noa.token, {
      onOpen,
      onMessage() {},
      onClose,
    })
    onTestFinished(socket.close)
  })

  const certificate = await certificateIn(pathOf(dataFolder, 'certificate.pem'))
  const other = createSecureServer({ key: certificate, cert: certificate }, (_, response) => response.end())
  await new Promise<void>(resolve => other.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void other.close())
  await expect(call(`https://127.0.0.1:${fieldsOf(other.address()).port}`)).rejects.toThrow()
})

test('the Phone page in this browser is one phone, has a token of no worth elsewhere, and is signed out at the end', async () => {
  const { address, secureAddress, ask, join } = await testService()
  const pages = await pagesOf(secureAddress)
  const noa = join('noa')
  const phones = async () => fieldsOf((await ask('GET', '/phones', { token: noa.token })).body).phones
  const read = async (origin: string, token: string) =>
    (await fetch(`${origin}/phone/posts`, { headers: { authorization: `Bearer ${token}` } })).status

  const signIn = () => openPhonePage(ask, pages.origin, noa.token)
  const tokens = [await signIn(), await signIn()]
  await expect.poll(phones).toHaveLength(1)
  for (const token of tokens) {
    expect(await read(pages.origin, token)).toBe(200)
    expect(await read(address, token)).toBe(401)
  }
  expect(await read(pages.origin, 'another')).toBe(401)
  await pages.stop()
  expect(await phones()).toEqual([])
})

test('the Phone page takes the place of one that a crash left signed in, and of no other phone', async () => {
  const { address, secureAddress, ask, join, service } = await testService()
  const noa = join('noa')
  const phones = async () => readPhones((await ask('GET', '/phones', noa)).body)
  service.store.insert(computers, { id: 'laptop', personId: noa.id, name: 'Laptop', lastSeenAt: null })
  const person = service.store.find(people, { id: noa.id })
  const laptop = person ? startSession(service, person, { computerId: 'laptop' }) : ''
  await openPhonePage(ask, address, noa.token)
  await openPhonePage(ask, (await pagesOf(secureAddress)).origin, laptop)
  const others = await phones()
  const crashed = await pagesOf(secureAddress)
  for (const _ of ['opened', 'opened again']) await openPhonePage(ask, crashed.origin, noa.token)

  const next = await pagesOf(secureAddress)
  await openPhonePage(ask, next.origin, noa.token)
  expect(await phones()).toMatchObject({ value: { length: 3 } })
  await next.stop()
  expect(await phones()).toEqual(others)
})

test("with a code of their own nobody becomes our person, or takes the Phone page's place", async () => {
  const { secureAddress, ask, join } = await testService()
  const own: string[] = []
  const { origin } = await pagesOf(secureAddress, code => own.includes(code))
  const [noa, mallory] = [join('noa'), join('mallory')]
  own.push(await newPhoneCode(ask, noa.token))
  const foreign = await newPhoneCode(ask, mallory.token)
  const signIn = (body: BodyInit) => fetch(`${origin}/phones`, { method: 'POST', ...JSON_HEADERS, body })

  for (const body of [JSON.stringify({ code: foreign }), `{"code":"${foreign}"${' '.repeat(2000)}}`, '']) {
    const refused = await signIn(body)
    // Without that, the Phone page takes us for another server and goes on trying.
    expect([refused.status, refused.headers.has('vellora-version')]).toEqual([403, true])
  }
  const { token } = await (await signIn(JSON.stringify({ code: own[0] }))).json()
  const session = await fetch(`${origin}/session`, { headers: { authorization: `Bearer ${token}` } })
  expect(await session.json()).toMatchObject({ user: { username: 'noa' } })
})

test('the pages in the browser answer odd headers, and no other name that leads to them', async () => {
  const { host, port, origin } = new URL((await pagesOf((await testService()).secureAddress)).origin)
  expect((await fetch(`${origin}/phone`)).headers.get('content-security-policy')).toBe(
    "frame-ancestors 'none'",
  )
  async function statusOf(...headers: readonly string[]) {
    const socket = connect(Number(port), '127.0.0.1')
    socket.write(['GET /phone HTTP/1.1', ...headers, '', ''].join('\r\n'))
    const [answer] = await once(socket, 'data')
    socket.destroy()
    return String(answer).slice(9, 12)
  }
  for (const odd of ['trailer: x', 'te: trailers', 'connection: upgrade\r\nupgrade: websocket']) {
    expect([odd, await statusOf(`host: ${host}`, odd)]).toEqual([odd, '200'])
  }
  expect(await statusOf('host: attacker.example')).toBe('421')
})

test('nobody guesses passwords through the pages in the browser', async () => {
  const { address, secureAddress } = await testService()
  const { origin } = await pagesOf(secureAddress)
  const body = JSON.stringify({ login: 'noa', password: 'a guess', computerName: 'Studio' })
  const guess = async (at: string) =>
    (await fetch(at, { method: 'POST', headers: { 'content-type': 'application/json' }, body })).status
  expect(await guess(`${address}/sessions`)).toBe(401)
  for (const path of ['/sessions', '/sessions?x', '/./sessions', '/users']) {
    expect(await guess(origin + path)).toBe(404)
  }
})

test('no path leads from the pages in the browser to another site', async () => {
  const pages = await pagesOf((await testService()).secureAddress)
  let calls = 0
  const other = createServer().on('connection', socket => {
    calls += 1
    socket.destroy()
  })
  await new Promise<void>(resolve => other.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void other.close())
  const { port } = fieldsOf(other.address())
  for (const path of [`//127.0.0.1:${port}/page`, `/\\127.0.0.1:${port}/page`, '//']) {
    await fetch(pages.origin + path)
  }
  expect(calls).toBe(0)
})

test('the Phone page ends with Vellora, and shows nothing that others answer at its address', async () => {
  const pages = await pagesOf((await testService()).secureAddress)
  const page = await (await startBrowser()).newPage()
  const held = page.waitForResponse(/while-vellora-runs$/)
  await page.goto(`${pages.origin}/phone?from=link`)
  await held
  await page.getByText('This page is not signed in.').waitFor()

  await pages.stop()
  await page.waitForURL(/^blob:/)
  await page.getByText('This page is not signed in.').waitFor()
  expect(await page.locator('script').count()).toBe(0)
})

/** With a code that the Computer of `token` asked for. Returns what the browser keeps. */
async function openPhonePage(ask: Ask, origin: string, token: string): Promise<string> {
  const body = JSON.stringify({ code: await newPhoneCode(ask, token) })
  const answer = await fetch(`${origin}/phones`, { method: 'POST', ...JSON_HEADERS, body })
  return (await answer.json()).token
}

async function newPhoneCode(ask: Ask, token: string): Promise<string> {
  const { body } = await ask('POST', '/phones/codes', { token })
  return String(fieldsOf(body).address).split('#code=')[1] ?? ''
}

async function pagesOf(secureAddress: string, isOwnCode = (_code: string) => true): Promise<BrowserPages> {
  const { origin, hash } = new URL(secureAddress)
  const pages = await serveBrowserPages(origin, hash.slice(1), isOwnCode)
  onTestFinished(pages.stop)
  return pages
}

function temporaryFolder(): string {
  const folder = mkdtempSync(pathOf(tmpdir(), 'vellora-here-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}
