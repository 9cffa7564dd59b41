import { setTimeout as sleep } from 'node:timers/promises'
import { type Fields, fieldsOf, recordsIn, typedText } from '@vellora/records/core/parsed.ts'
import { errorLine, startFilmBrowser } from './film-browser-process.ts'
import { type Served, servedFile, servedPage, servedScript } from './served-files.ts'
import { isGsapAddress, shippedGsap } from './shipped-gsap.ts'

/** A page in a headless browser. Its three lists grow while it is open; whoever opened it closes it. */
export type FilmPage = {
  readonly errors: readonly string[]
  /** The page's own paths that it asked for in vain. */
  readonly missing: readonly string[]
  /** The addresses that it was refused. */
  readonly network: readonly string[]
  readonly evaluate: (expression: string) => Promise<unknown>
  readonly screenshot: (format?: 'jpeg' | 'png', quality?: number) => Promise<Buffer>
  readonly close: () => Promise<void>
}

export type FilmPageOptions = {
  readonly browser: string
  readonly html: string
  /** The only files that the page can reach, by the path under which it names them. */
  readonly files: ReadonlyMap<string, string>
  readonly width: number
  readonly height: number
  readonly signal: AbortSignal
}

/** Under a top-level domain that never resolves. */
const ORIGIN = 'https://film.vellora.invalid'
const LOAD_TIMEOUT_MS = 45_000

export async function openFilmPage(options: FilmPageOptions): Promise<FilmPage> {
  const { html, files, width, height, signal } = options
  if (signal.aborted) throw new Error('Making was stopped before the browser was opened.')
  const errors: string[] = []
  const missing: string[] = []
  const network: string[] = []
  const loaded = Promise.withResolvers<void>()
  let sessionId: string | undefined
  let navigating: Promise<Fields> | undefined

  const browser = await startFilmBrowser(options.browser, options, onBrowserEvent)
  const send = (method: string, params?: Fields) => browser.send(method, params, sessionId)

  function onBrowserEvent(method: string, params: Fields) {
    if (method === 'Page.lifecycleEvent' && params.name === 'load') {
      // The empty page that the browser opened with may end loading only now.
      const endIfOurs = ({ loaderId }: Fields) => loaderId === params.loaderId && loaded.resolve()
      navigating?.then(endIfOurs, () => {})
    }
    if (method === 'Runtime.exceptionThrown') errors.push(thrownLine(params.exceptionDetails, 'An error'))
    if (method === 'Runtime.consoleAPICalled' && params.type === 'error') errors.push(loggedLine(params.args))
    if (method === 'Fetch.requestPaused') {
      const { requestId, request } = params
      // Left unanswered, the request would hold up the page's load.
      answer(requestId, fieldsOf(request))
        .catch(() => send('Fetch.failRequest', { requestId, errorReason: 'Failed' }))
        .catch(() => {})
    }
  }

  async function answer(requestId: unknown, request: Fields) {
    const url = typedText(request.url)
    if (isGsapAddress(url)) {
      const script = shippedGsap(url)
      const served = (script && (await servedFile(script, script))) || (await servedScript(url))
      return send('Fetch.fulfillRequest', { requestId, ...responseOf(served) })
    }
    if (!url.startsWith(`${ORIGIN}/`)) {
      if (!/^(data|blob):/.test(url)) network.push(url)
      return send('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' })
    }
    const path = decodeURIComponent(new URL(url).pathname.slice(1))
    const file = files.get(path)
    const served =
      path === 'index.html' ? servedPage(html) : file && (await servedFile(path, file, rangeOf(request)))
    if (served) return send('Fetch.fulfillRequest', { requestId, ...responseOf(served) })
    if (path !== 'favicon.ico') missing.push(path)
    return send('Fetch.failRequest', { requestId, errorReason: 'NameNotResolved' })
  }

  async function load() {
    const { targetId } = await send('Target.createTarget', { url: 'about:blank' })
    sessionId = typedText((await send('Target.attachToTarget', { targetId, flatten: true })).sessionId)
    await send('Page.enable')
    await send('Page.setLifecycleEventsEnabled', { enabled: true })
    await send('Runtime.enable')
    await send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor: 1, mobile: false })
    await send('Fetch.enable', { patterns: [{ urlPattern: '*' }] })
    navigating = send('Page.navigate', { url: `${ORIGIN}/index.html` })
    await navigating
    const tooLong = sleep(LOAD_TIMEOUT_MS, undefined, { ref: false })
    const ended = await Promise.race([loaded.promise, tooLong, browser.ended])
    if (ended) throw ended
  }

  async function evaluate(expression: string) {
    const answered = await send('Runtime.evaluate', { expression, returnByValue: true, awaitPromise: true })
    if (answered.exceptionDetails) {
      throw new Error(thrownLine(answered.exceptionDetails, 'The page threw an error.'))
    }
    return fieldsOf(answered.result).value
  }

  async function screenshot(format = 'jpeg', quality = 88) {
    const encoding = format === 'jpeg' ? { quality } : { optimizeForSpeed: true }
    const asked = { format, ...encoding, captureBeyondViewport: false }
    return Buffer.from(typedText((await send('Page.captureScreenshot', asked)).data), 'base64')
  }

  function close() {
    signal.removeEventListener('abort', close)
    return browser.close()
  }

  signal.addEventListener('abort', close)
  try {
    if (signal.aborted) await close()
    await load()
  } catch (error) {
    await close()
    throw error
  }
  return { errors, missing, network, evaluate, screenshot, close }
}

function rangeOf({ headers }: Fields): string {
  return typedText(Object.entries(fieldsOf(headers)).find(([name]) => name.toLowerCase() === 'range')?.[1])
}

function responseOf({ status, headers, body }: Served): Fields {
  const responseHeaders = Object.entries(headers).map(([name, value]) => ({ name, value }))
  return { responseCode: status, responseHeaders, body: body.toString('base64') }
}

function thrownLine(details: unknown, otherwise: string): string {
  const { exception, text } = fieldsOf(details)
  return errorLine(fieldsOf(exception).description ?? text ?? otherwise)
}

function loggedLine(args: unknown): string {
  return errorLine(
    recordsIn(args)
      .map(({ value, description }) => value ?? description ?? '')
      .join(' '),
  )
}
