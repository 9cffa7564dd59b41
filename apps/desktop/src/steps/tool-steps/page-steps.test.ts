import { once } from 'node:events'
import { createServer, type RequestListener } from 'node:http'
import { isIP } from 'node:net'
import { gzipSync } from 'node:zlib'
import { expect, onTestFinished, test, vi } from 'vitest'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { WordedError } from '../../base/worded-error.ts'
import { testAiStep } from '../ai-steps/fixtures/test-ai-step.ts'
import { TITLE_STEP } from '../ai-steps/fixtures/title-step.ts'
import { type AddressesOf, openPage, type PageRequest, refusePrivate, requestPage } from './open-page.ts'
import { pageFetcher, shopPageStep, webPageStep } from './page-steps.ts'

const PUBLIC = '93.184.216.34'
const NAMES: Readonly<Record<string, readonly string[]>> = {
  'shop.test': [PUBLIC],
  'two-faced.test': [PUBLIC, '192.168.1.4'],
}
const addressesOf: AddressesOf = async host => {
  const addresses = isIP(host) ? [host] : NAMES[host]
  if (!addresses) throw new Error('ENOTFOUND')
  return addresses.map(address => ({ address, family: isIP(address) }))
}

/** A site that the public name "shop.test" reaches. No resolver knows that name, so only a checked address can. */
async function site(answer: RequestListener, limits = { timeoutMs: 30_000, maxBytes: 1000 }) {
  const server = createServer(answer).listen(0, '127.0.0.1')
  await once(server, 'listening')
  onTestFinished(() => void server.close().closeAllConnections())
  const bound = server.address()
  const origin = `http://shop.test:${typeof bound === 'object' && bound?.port}`
  const request: PageRequest = (url, _, signal) =>
    requestPage(url, [{ address: '127.0.0.1', family: 4 }], signal)
  const fetch = pageFetcher('The page', 'Give its address again.', (address, signal) =>
    openPage(address, signal, limits, addressesOf, request),
  )
  return { origin, fetch, get: (path: string) => fetch(origin + path, new AbortController().signal) }
}

test.each([
  ['http://127.0.0.1/', true],
  ['http://[::ffff:10.0.0.5]/', true],
  ['http://[64:ff9b::169.254.169.254]/', true],
  ['http://[64:ff9b:1::7f00:1]/', true],
  ['http://[2002:7f00:1::]/', true],
  ['http://[::127.0.0.1]/', true],
  ['http://[fd00::1]/', true],
  ['http://[fec0::1]/', true],
  ['http://two-faced.test/', false],
])('%s is refused as private (for good: %s)', async (address, isPermanent) => {
  const failure = await refusePrivate(address, addressesOf, true).catch(error => error)
  expect(failure.message).toContain('Vellora does not open a page that is on this computer')
  expect(failure instanceof PermanentStepFailure).toBe(isPermanent)
})

test('twenty redirects are followed, and not one more, and none to a private address', async () => {
  const { get } = await site(({ url = '' }, response) => {
    const left = Number(url.slice(1))
    if (left === 0) response.end('Here.')
    else response.writeHead(302, { location: left < 0 ? 'http://10.0.0.5/' : `./${left - 1}` }).end()
  })
  expect(await get('/20')).toBe('Here.')
  await expect(get('/21')).rejects.toThrow('sends its visitors on too many times to open.')
  const failure = await get('/-1').catch(error => error)
  expect([failure.constructor, failure.message]).toEqual([
    Error,
    expect.stringContaining('a private address'),
  ])
})

test('a page is unpacked, cut at its limit, and asked for without the name in its address', async () => {
  const { fetch, origin } = await site(({ headers }, response) => {
    response.writeHead(headers.authorization ? 400 : 200, { 'content-encoding': 'gzip' })
    response.end(gzipSync('a'.repeat(5_000_000)))
  })
  expect(await fetch(origin.replace('//', '//ann:secret@'), new AbortController().signal)).toHaveLength(1000)
})

test.each([
  ['text/html; charset=windows-1255', '', Buffer.from([0xec, 0xe7, 0xed])],
  ['text/html', '<meta charset="windows-1255">', Buffer.from([0xec, 0xe7, 0xed])],
  ['text/html; charset=iso-8859-1', '', Buffer.from('לחם')],
])('a page sent as %s that begins with "%s" is read as it is written', async (type, start, words) => {
  const { get } = await site((_, response) =>
    response.writeHead(200, { 'content-type': type }).end(Buffer.concat([Buffer.from(start), words])),
  )
  expect(await get('/')).toBe(`${start}לחם`)
})

test("a page that only this computer's proxy finds is asked for through it, and a private one is not", async () => {
  const asked: unknown[] = []
  const { origin } = await site(({ url, headers }, response) => {
    asked.push([url, headers['proxy-authorization']])
    response.end('Rye')
  })
  onTestFinished(() => void vi.unstubAllEnvs())
  vi.stubEnv('http_proxy', origin.replace('shop.test', 'ann:secret@127.0.0.1'))
  vi.stubEnv('no_proxy', 'direct.test')
  const open = (address: string) => openPage(address, new AbortController().signal, undefined, addressesOf)
  expect(await (await open('http://far.test/rye')).text()).toBe('Rye')
  await expect(open('http://two-faced.test/')).rejects.toThrow('a private address')
  await expect(open('http://direct.test/')).rejects.toThrow(
    'the page http://direct.test/: this computer did not',
  )
  expect(asked).toEqual([['http://far.test/rye', `Basic ${btoa('ann:secret')}`]])
})

test('a page that stalls halfway runs out of time', async () => {
  const { get } = await site((_, response) => response.write('<html>'), { timeoutMs: 300, maxBytes: 1000 })
  await expect(get('/')).rejects.toThrow('did not answer in time.')
})

test.each([
  [410, PermanentStepFailure, 'is not there any more (410). Give its address again.'],
  [503, WordedError, 'did not open (503).'],
])('status %i', async (status, kind, words) => {
  const { get } = await site((_, response) => response.writeHead(status).end())
  const failure = await get('/').catch(error => error)
  expect([failure.constructor, failure.message]).toEqual([kind, expect.stringContaining(words)])
})

test('the steps write the product and the words of a page, and fail for good on a page without them', async () => {
  const { run } = await testAiStep()
  const step = { ...TITLE_STEP, settings: { address: 'https://www.shop.example/rye' } }
  const fetch = async () =>
    '<meta property="og:title" content="Rye"><meta property="og:price:amount" content="6"><body><p>Dark and sour.</p>'
  expect(JSON.parse(await run(shopPageStep({ fetch }), {}, step))).toEqual({
    name: 'Rye',
    price: '6',
    where: 'shop.example',
  })
  expect(await run(webPageStep({ fetch }), {}, step)).toMatch(/Dark and sour\.\n$/)
  for (const runner of [shopPageStep, webPageStep]) {
    const empty = runner({ fetch: async () => '<script>go()</script>' })
    await expect(run(empty, {}, step)).rejects.toBeInstanceOf(PermanentStepFailure)
  }
})
