import { once } from 'node:events'
import { mkdir, readdir } from 'node:fs/promises'
import { createServer } from 'node:http'
import { connect } from 'node:net'
import { parseProductAddress } from '@vellora/records/launch-film/product-address.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startProduct } from '../../../../testing/stand-ins/product/product.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { ffmpeg, mediaFolder, signal } from '../../../runner/fixtures/test-media.ts'
import { AiUsageWait } from '../../../runner/step-failures.ts'
import { usable } from '../../../runner/step-io.ts'
import { launchFilmBriefStep } from '../../ai-steps/launch-film-brief-step.ts'
import { briefShowing, filmStep, scriptedAi } from '../fixtures/test-film.ts'
import { shownPart } from './capture-page.ts'
import { captureTour, snapshotProduct } from './capture-product.ts'
import { refuseUnencrypted } from './capture-sign-in.ts'
import { launchFilmScreensStep } from './launch-film-screens-step.ts'
import { productWays, withoutSignIn } from './product-ways.ts'
import { tourPlanner } from './tour-planner.ts'

const click = (name: string, role = 'button') => ({ do: 'click', role, name })
const tourOf = (...features: readonly object[][]) => ({ features: features.map(actions => ({ actions })) })

/** The product, with some more pages. */
async function openShop(pages: Readonly<Record<string, string | number>> = {}) {
  const product = await startProduct()
  onTestFinished(product.stop)
  for (const [path, page] of Object.entries(pages)) {
    product.pages.set(path, (_request, response) =>
      response
        .writeHead(typeof page === 'number' ? page : 200, { 'content-type': 'text/html' })
        .end(`${page}`),
    )
  }
  const addressOf = (path = '') => usable(parseProductAddress(product.address + path))
  return { ...product, addressOf, ownHosts: [product.signIn.host] }
}

test("the demo sign-in is typed on the product's own site, and on another only once its person allowed that", async () => {
  const shop = await openShop()
  const other = await openShop()
  const { host } = other.signIn
  shop.pages.set('/out', (_request, response) =>
    response.writeHead(302, { location: `${other.address}sign-in` }).end(),
  )
  const refused: string[] = []
  const visit = async (allowedHosts: readonly string[]) => {
    const kept = { ...other.signIn, host: shop.signIn.host, allowedHosts }
    const capture = {
      ai: scriptedAi().ai,
      signIn: async () => kept,
      onRefusedHost: async (asking: string) => void refused.push(asking),
    }
    return snapshotProduct(await productWays(capture, shop.addressOf('out'), signal))
  }

  const failure = await visit([]).catch(thrown => thrown)
  expect(failure).toBeInstanceOf(PermanentStepFailure)
  expect(failure.message).toContain(`asks for its sign-in on ${host}, another site`)
  expect([refused, other.asked]).toEqual([[host], ['GET /sign-in']])
  expect((await visit([host])).text).toContain('New order')

  // As an early Vellora kept it.
  const ofNoSite = { ...shop.signIn, host: undefined }
  const ways = { address: shop.addressOf(), signIn: ofNoSite, ownHosts: shop.ownHosts, signal }
  await expect(snapshotProduct(ways)).rejects.toThrow(`asks for its sign-in on ${shop.signIn.host}`)
})

test("a page of this computer's network is opened only where its person saved a sign-in, and none is led on to", async () => {
  const shop = await openShop()
  const capture = { ai: scriptedAi().ai, signIn: async () => ({ ...shop.signIn, host: 'shop.example' }) }
  await expect(productWays(capture, shop.addressOf(), signal)).rejects.toThrow(
    `${shop.signIn.host} is on this computer`,
  )
  shop.pages.set('/out', (_request, response) =>
    response.writeHead(302, { location: `${shop.address}plain` }).end(),
  )
  shop.pages.set('/plain', (_request, response) => response.end('<button>Restart</button>'))
  const elsewhere = usable(parseProductAddress(`${shop.address.replace('127.0.0.1', 'localhost')}out`))
  const ledOn = `The product leads on to ${shop.signIn.host}`
  await expect(snapshotProduct({ address: elsewhere, ownHosts: ['localhost'], signal })).rejects.toThrow(
    ledOn,
  )
  // As when its name led to the internet while it was checked.
  await expect(snapshotProduct({ address: shop.addressOf(), ownHosts: [], signal })).rejects.toThrow(ledOn)
})

const EMBEDDED = ['picture', 'style', 'fetched', 'socket', 'redirected']
test.each([
  [['localhost'], []],
  [['localhost', '127.0.0.1'], EMBEDDED],
])('of what a page embeds from this computer, with %j allowed, %j is loaded', async (ownHosts, loaded) => {
  const other = await openShop()
  const at = (path: string) => `${other.address}${path}`
  const shop = await openShop({
    '/plain': `<h1>Rye</h1><img src="${at('picture')}"><link rel="stylesheet" href="${at('style')}"><img src="/away">
      <script>fetch('${at('fetched')}', { mode: 'no-cors' }); new WebSocket('${at('socket').replace('http', 'ws')}')</script>`,
  })
  shop.pages.set('/away', (_, response) => response.writeHead(302, { location: at('redirected') }).end())
  const address = usable(parseProductAddress(`${shop.address.replace('127.0.0.1', 'localhost')}plain`))
  expect((await snapshotProduct({ address, ownHosts, signal })).text).toContain('Rye')
  expect(other.asked.toSorted()).toEqual(loaded.map(path => `GET /${path}`).toSorted())
})

test("behind this computer's proxy a product of the internet is reached through it, as its person may", async () => {
  const shop = await openShop({ '/plain': '<h1>Rye</h1>' })
  const proxy = createServer().on('connect', ({ url, headers }, socket) => {
    const onward = connect(Number(new URL(shop.address).port), '127.0.0.1')
    const isRight =
      url === 'shop.example:80' && headers['proxy-authorization'] === `Basic ${btoa('ann:p@ss')}`
    socket.write(isRight ? 'HTTP/1.1 200 OK\r\n\r\n' : 'HTTP/1.1 407 No\r\n\r\n')
    socket.pipe(onward).pipe(socket)
  })
  await once(proxy.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => {
    vi.unstubAllEnvs()
    proxy.close()
  })
  vi.stubEnv('https_proxy', `http://ann:p%40ss@127.0.0.1:${Object(proxy.address()).port}`)
  vi.stubEnv('no_proxy', 'localhost,.example:443')
  const address = { url: 'http://shop.example/plain', host: 'shop.example' }
  expect((await snapshotProduct({ address, ownHosts: [], signal })).text).toContain('Rye')
  vi.stubEnv('no_proxy', 'localhost, .example')
  await expect(snapshotProduct({ address, ownHosts: [], signal })).rejects.toThrow('shop.example')
})

test.each([
  ['no sign-in is saved', '', undefined, /no demo sign-in is saved/, true],
  ['the password is wrong', '', 'stale', /did not accept the demo sign-in.* 1 seconds/, true],
  ['there is no page', 'gone', undefined, /answered "not found" \(404\)/, true],
  ['the server is down', 'down', undefined, /answered with an error \(503\)/, false],
])('the capture says so when %s', async (_, path, password, sentence, isFinal) => {
  const shop = await openShop({ '/down': 503 })
  const signIn = password === undefined ? undefined : { ...shop.signIn, password }
  const { ownHosts } = shop
  const ways = { address: shop.addressOf(path), signIn, ownHosts, signal, patience: { signIn: 600 } }
  const error = await snapshotProduct(ways).catch(thrown => thrown)
  expect(error.message).toMatch(sentence)
  expect(error instanceof PermanentStepFailure).toBe(isFinal)
})

test('a sign-in on two pages behind a link is gone through, and is not in what the AI is shown', async () => {
  const shop = await openShop({
    '/welcome': '<a href="/login">Log in</a>',
    '/login': `<form onsubmit="sessionStorage.user = this.user.value; location = '/secret'; return false"><input name="user"></form>`,
    '/secret': `<input type="password" onkeydown="if (event.key === 'Enter') document.body.innerText = 'Hello ' + sessionStorage.user + ' ' + this.value">`,
  })
  const { text } = await snapshotProduct({
    address: shop.addressOf('welcome'),
    ownHosts: shop.ownHosts,
    signIn: shop.signIn,
    signal,
  })
  expect(text).toContain('Hello [removed] [removed]')
})

test('a control that is missing is planned again, and one that signs out is not pressed under a part of its name', async () => {
  const shop = await openShop({
    '/plain': '<button>Open</button><a href="/sign-out">Sign out of all devices</a>',
  })
  const post = await mediaFolder()
  await post.write('brief/brief.json', briefShowing('Press "Open".'))
  await post.write('screens/screens.json', 'earlier')
  const { ai, asked } = scriptedAi(
    tourOf([click('Close')], [click('Open')], [click('Open')]),
    tourOf([click('Open'), click('Save')], [click('Open')], [click('Open')]),
    { actions: [click('all devices', 'link')] },
  )
  const capture = { ai, signIn: async () => shop.signIn, patience: { find: 0 } }
  const step = filmStep('screens', { address: shop.addressOf('plain').url })

  await expect(post.run(launchFilmScreensStep({ ffmpeg, capture }), step)).rejects.toThrow(
    'Feature "Take an order": the tour presses "Sign out of all devices", which Vellora never presses',
  )
  expect(asked[1]?.step.prompt).toContain('What the page has with the role button: "Open".')
  expect(asked[2]?.step.prompt).toContain('It then looked for the button "Save"')
  expect(shop.asked).not.toContain('GET /sign-out')
  expect([await readdir(post.path('')), await readdir(post.path('screens'))]).toEqual([
    ['brief', 'screens'],
    ['screens.json'],
  ])
})

test('a brief with a feature that is not on the page is asked for again, afresh', async () => {
  const shop = await openShop()
  const post = await mediaFolder()
  const { ai, asked } = scriptedAi(briefShowing('Press "Invoices".'), briefShowing('Press "New order".'))
  const product = { address: shop.address, brief: 'brief/brief.json' }
  const brief = launchFilmBriefStep({ ai, capture: { ai, signIn: async () => shop.signIn }, product })

  await post.run(brief, filmStep('brief'), {
    note: 'Shorter.',
    resume: { account: 'claude', id: 'earlier' },
  })

  expect(asked.map(({ context }) => context.resume?.id)).toEqual(['earlier', undefined])
  expect(asked[1]?.context.note).toMatch(/^Shorter\.\n\nYour last brief.*button "New order"/s)
  expect(asked[1]?.context.note).not.toContain('Sign out')
})

test('a brief that no film can be made from is asked for again, also without a web address', async () => {
  const post = await mediaFolder()
  const { ai, asked } = scriptedAi({ ...briefShowing('Press it.'), features: [] }, briefShowing('Press it.'))
  const capture = { ai, signIn: async () => undefined }
  await post.run(launchFilmBriefStep({ ai, capture, product: {} }), filmStep('brief'))
  expect(asked.map(({ context }) => context.note)).toEqual([
    undefined,
    expect.stringMatching(/^Your last brief cannot be used:\n {2}- The brief has 0 features/),
  ])
})

test('the close-up of a control far down the page shows that control, and a stop ends the tour', async () => {
  const shop = await openShop({
    '/long': '<button style="margin: 3000px 400px; width: 60px; height: 40px; background: black">Go</button>',
  })
  const post = await mediaFolder()
  await mkdir(post.path(''))
  const stop = new AbortController()
  const actions = [{ do: 'click', target: { role: 'button', name: 'Go' } }] as const

  const captured = captureTour({
    address: shop.addressOf('long'),
    ownHosts: shop.ownHosts,
    signal: stop.signal,
    tour: { features: ['One', 'Two'].map(heading => ({ heading, actions })) },
    folder: post.path(''),
    listed: 'pictures',
    reportProgress: ({ note }) => note?.includes('Two') && stop.abort('enough'),
  })

  await expect(captured).rejects.toThrow('The capture was stopped.')
  expect((await post.probe('f1-p1-before-x6.png')).video).toMatchObject({ width: 1920, height: 1080 })
  expect(Math.max(...(await post.grey('f1-p1-before-x6.png', 'crop=200:200,scale=4:4')))).toBeLessThan(40)
})

test('a feature is planned again twice at most', async () => {
  const post = await mediaFolder()
  const { ai } = scriptedAi({ actions: [] })
  const page = { text: '', cut: false, controls: [] }
  const missing = { role: 'button', name: 'Save' } as const
  const answers: unknown[] = []
  await post.run(async (step, context) => {
    const brief = briefShowing('Press "Open".')
    const planner = tourPlanner({ ai, step, context, brief, building: post.path(''), clean: text => text })
    for (const feature of [0, 0, 0, 1]) {
      answers.push(await planner.correct({ feature, heading: 'Any', done: [], pressed: 1, missing, page }))
    }
  }, filmStep('screens'))
  expect(answers).toEqual([[], [], undefined, []])
})

test.each([
  ['app.example.com', true],
  [undefined, true],
  ['other.example.com', false],
])('a sign-in saved for %s is typed into app.example.com: %s', async (host, isUsed) => {
  const signIn = async () => ({ user: 'noa', password: 'secret', host })
  const ways = await productWays(
    { ...scriptedAi(), signIn },
    usable(parseProductAddress('App.Example.com')),
    signal,
  )
  expect(ways.signIn !== undefined).toBe(isUsed)
})

test('the sign-in is typed only into an encrypted page, or one on this computer', () => {
  for (const page of ['https://id.example.com/login', 'http://localhost:3000/login']) refuseUnencrypted(page)
  expect(() => refuseUnencrypted('http://id.example.com/login')).toThrow('sent in the clear')
})

test('a wait for usage is still a wait when the sign-in is taken out of its words', () => {
  const resumesAt = '2030-01-01T00:00:00.000Z'
  const cleaned = withoutSignIn(new AiUsageWait('The limit for p%26ss', { resumesAt }), {
    user: 'x',
    password: 'p&ss',
  })
  expect(cleaned).toBeInstanceOf(AiUsageWait)
  expect(cleaned).toMatchObject({ message: 'The limit for [removed]', resumesAt })
})

test('a long page is cut at the last whole line', () => {
  const page = `${'a'.repeat(13_000)}\n${'b'.repeat(999)}`
  expect(shownPart(page)).toEqual({ text: page, cut: false })
  expect(shownPart(`${page}b`)).toEqual({ text: 'a'.repeat(13_000), cut: true })
})

test("without an address the Library's screenshots are taken in order, but for one that is damaged", async () => {
  const post = await mediaFolder()
  await post.make('10.png', 'color=size=100x50')
  await post.make('2.png', 'color=size=20x50')
  await post.write('3.png', 'no picture')
  const pictures = async () =>
    ['10.png', '3.png', '2.png'].map(name => ({ id: name, name, file: post.path(name) }))
  const screens = launchFilmScreensStep({ ffmpeg, pictures })

  const { note } = await post.run(screens, filmStep('screens', { address: ' ' }))

  expect((await post.json('screens/screens.json')).pictures).toEqual([
    { file: 'screens/pictures/01.png', width: 20, height: 50 },
    { file: 'screens/pictures/02.png', width: 100, height: 50 },
  ])
  expect(note).toMatch(/left out of the film: 3\.png\.$/)
  await expect(post.run(screens, filmStep('screens', { folder: 'screens/../plan' }))).rejects.toThrow(
    'not inside',
  )
})
