import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import { createServer as createSecureServer } from 'node:https'
import { tmpdir } from 'node:os'
import { join as pathOf } from 'node:path'
import { certificateIn } from '@vellora/online-service/base/certificate.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { startOnlineService } from '@vellora/online-service/service.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { expect, onTestFinished, test } from 'vitest'
import { startBrowser } from '../../testing/journeys/browser.ts'
import { fetchByFingerprint } from '../session/own-certificate.ts'
import { serveBrowserPages } from './browser-pages.ts'

const AUTHORIZATION = 'Bearer a-secret'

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

test('what a browser keeps for the Phone page is worth nothing to the online service', async () => {
  const { address, secureAddress, ask, join } = await testService()
  await fetchByFingerprint(fetch, false, { VELLORA_ONLINE_URL: secureAddress })(address)
  const pages = await serveBrowserPages(new URL(secureAddress).origin)
  onTestFinished(pages.stop)
  expect(await (await fetch(`${pages.origin}/phone`)).text()).toContain('<title>')

  const made = await ask('POST', '/phones/codes', { token: join('noa').token })
  const [, code] = String(fieldsOf(made.body).address).split('#code=')
  const headers = { 'content-type': 'application/json' }
  const answer = await fetch(`${pages.origin}/phones`, {
    method: 'POST',
    headers,
    body: JSON.stringify({ code }),
  })
  const { token } = await answer.json()
  const reading = { headers: { authorization: `Bearer ${token}` } }
  expect((await fetch(`${pages.origin}/phone/posts`, reading)).status).toBe(200)
  expect((await fetch(`${address}/phone/posts`, reading)).status).toBe(401)
})

test('no path leads from the pages in the browser to another site', async () => {
  const { secureAddress } = await testService()
  const pages = await serveBrowserPages(new URL(secureAddress).origin)
  onTestFinished(pages.stop)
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
  const { address, secureAddress } = await testService()
  await fetchByFingerprint(fetch, false, { VELLORA_ONLINE_URL: secureAddress })(address)
  const pages = await serveBrowserPages(new URL(secureAddress).origin)
  onTestFinished(pages.stop)
  const page = await (await startBrowser()).newPage()
  const held = page.waitForResponse(/while-vellora-runs$/)
  await page.goto(`${pages.origin}/phone`)
  await held
  await page.getByText('This page is not signed in.').waitFor()

  pages.stop()
  await page.waitForURL(/^blob:/)
  await page.getByText('This page is not signed in.').waitFor()
  expect(await page.locator('script').count()).toBe(0)
})

function temporaryFolder(): string {
  const folder = mkdtempSync(pathOf(tmpdir(), 'vellora-here-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}
