import { askedAddress, SERVED_MAX_BYTES, servedAddress } from '@vellora/records/core/served-address.ts'
import type { Picture, SchemeCalls, WindowCalls, WindowSettings } from '../runtime.ts'
import type { DevTools } from './devtools.ts'
import { answerWithFile } from './page-files.ts'
import type { PausedRequest } from './protocol.ts'

export const PAGE_ADDRESS = 'https://app.vellora.localhost/'
export const DIALOG_ADDRESS = 'https://dialog.vellora.localhost/'

/** Where the browser looks for the icon of a page that names none. */
const ICONS = [`${PAGE_ADDRESS}favicon.ico`, `${DIALOG_ADDRESS}favicon.ico`]

export type Answer = (request: Request) => Promise<Response>

/** What a page of ours may load, and the fallback handler of its requests. */
export type PageRules = { readonly mayShow: WindowSettings['mayShow']; readonly answer?: Answer }

export type PageRequests = {
  readonly scheme: SchemeCalls
  readonly servePage: WindowCalls['servePage']
  /** What the desktop shows for our windows. */
  readonly setIcon: (icon: Picture) => void
  /** Enforces a page's request rules until the page is closed. */
  readonly guard: (targetId: string, rules: PageRules) => void
  /** Answers for our own addresses in a browser that has just started. */
  readonly serve: (devTools: DevTools) => void
}

/** Responses can't be streamed, so an open-ended range request gets one chunk and the player asks for the next. */
const MOST_BYTES = 1024 * 1024
const OPEN_RANGE = /^bytes=(\d+)-$/

/** Headers that the browser computes itself for an intercepted response. */
const LEFT_OUT = new Set(['content-encoding', 'content-length', 'transfer-encoding'])

export function createPageRequests(): PageRequests {
  const schemes = new Map<string, Answer>()
  const guarded = new Map<string, PageRules>()
  const pages = new Set<string>()
  let answerWithPage: Answer = notFound
  let answerWithIcon: Answer = notFound

  function serve(devTools: DevTools) {
    pages.clear()
    guarded.clear()
    devTools.on('Target.targetCreated', ({ targetInfo }) => {
      if (targetInfo.type === 'page') pages.add(targetInfo.targetId)
    })
    devTools.on('Target.targetDestroyed', ({ targetId }) => {
      pages.delete(targetId)
      guarded.delete(targetId)
    })
    devTools.on('Fetch.requestPaused', paused => void settle(devTools, paused))
    // Warm-up: Node's first `Response` is slow, and the time is free while the browser starts.
    void answerWithPage(new Request(PAGE_ADDRESS))
    devTools.send('Fetch.enable', {
      patterns: [
        { urlPattern: 'https://*.vellora.localhost/*' },
        ...[...schemes.keys()].map(name => ({ urlPattern: `${name}:*` })),
        { urlPattern: '*', resourceType: 'Document' },
      ],
    })
  }

  /** Every intercepted request must be answered or failed, or its page hangs. */
  async function settle(devTools: DevTools, paused: PausedRequest) {
    const { requestId, frameId, resourceType, request } = paused
    const address = askedAddress(request.url)
    try {
      if (resourceType === 'Document' && !mayLoad(frameId, address)) {
        devTools.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
        return
      }
      const response = await answererOf(paused, address)?.(askedRequest(address, request))
      if (!response) {
        devTools.send('Fetch.continueRequest', { requestId })
        return
      }
      const headers = new Map([...response.headers].filter(([name]) => !LEFT_OUT.has(name)))
      // Every page of ours may load media, whatever its origin.
      if (address !== request.url) headers.set('access-control-allow-origin', '*')
      devTools.send('Fetch.fulfillRequest', {
        requestId,
        responseCode: response.status,
        responseHeaders: Array.from(headers, ([name, value]) => ({ name, value })),
        body: (await wholeBody(response)).toString('base64'),
      })
    } catch (error) {
      console.error(`${address} could not be answered.`, error)
      devTools.send('Fetch.failRequest', { requestId, errorReason: 'Failed' })
    }
  }

  function mayLoad(frameId: string, address: string): boolean {
    if (address.startsWith('devtools:')) return true
    const rules = guarded.get(frameId)
    if (rules) return rules.mayShow({ address, isMainFrame: true })
    // Any other page is a window that somebody else opened.
    if (pages.has(frameId)) return false
    return [...guarded.values()].every(({ mayShow }) => mayShow({ address, isMainFrame: false }))
  }

  function answererOf(
    { frameId, resourceType, request }: PausedRequest,
    address: string,
  ): Answer | undefined {
    const served = servedAddress(request.url)
    // Players handle partial responses only from http(s) addresses.
    if (resourceType === 'Media' && served !== request.url) return async () => redirectTo(served)
    if (ICONS.includes(address)) return answerWithIcon
    if (address.startsWith(DIALOG_ADDRESS)) return guarded.get(frameId)?.answer ?? notFound
    if (address.startsWith(PAGE_ADDRESS)) return answerWithPage
    return schemes.get(address.slice(0, address.indexOf(':')))
  }

  return {
    scheme: {
      register: name => schemes.set(name, schemes.get(name) ?? notFound),
      answer: (name, handler) => schemes.set(name, handler),
    },
    servePage(folder, document = async () => 'index.html') {
      answerWithPage = async ({ url }) =>
        answerWithFile(folder, url === PAGE_ADDRESS ? PAGE_ADDRESS + (await document()) : url)
      return PAGE_ADDRESS
    },
    setIcon({ bytes }) {
      answerWithIcon = async () => new Response(Buffer.from(bytes))
    },
    guard: (targetId, rules) => guarded.set(targetId, rules),
    serve,
  }
}

async function wholeBody(response: Response): Promise<Buffer> {
  const isStatedLarger = response.body && Number(response.headers.get('content-length')) > SERVED_MAX_BYTES
  const bytes = isStatedLarger ? undefined : Buffer.from(await response.arrayBuffer())
  if (bytes && bytes.length <= SERVED_MAX_BYTES) return bytes
  response.body?.cancel().catch(() => {})
  throw new Error('It is larger than the browser takes at once.')
}

function redirectTo(location: string): Response {
  return new Response(null, { status: 302, headers: { location } })
}

async function notFound(): Promise<Response> {
  return new Response(null, { status: 404 })
}

function askedRequest(address: string, { method, headers, postData }: PausedRequest['request']): Request {
  const request = new Request(address, { method, headers, body: postData })
  const [, start] = OPEN_RANGE.exec(request.headers.get('range') ?? '') ?? []
  if (start !== undefined) request.headers.set('range', `bytes=${start}-${Number(start) + MOST_BYTES - 1}`)
  return request
}
