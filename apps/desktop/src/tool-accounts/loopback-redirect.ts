/*
 * Receives the browser's return from a sign-in page on a short-lived HTTP server that only this
 * computer can reach. `replyTo` decides the page for each request and whether it ends the waiting;
 * stray requests get a page and change nothing. An outcome or the time limit goes through
 * `settle`, which shuts the server down and settles `result`. The port is known only after
 * listening has begun, so the redirect address must be taken from the returned listener.
 */
import { once } from 'node:events'
import { createServer, type IncomingMessage } from 'node:http'
import { markTurnedAway, signInError } from './sign-in-errors.ts'

export type RedirectAnswer = { readonly code: string; readonly issuer?: string }

/**
 * `close` gives up early and leaves `result` unsettled, so a caller that uses it must not go on
 * waiting for the result.
 */
export type RedirectListener = {
  readonly redirectUri: string
  readonly result: Promise<RedirectAnswer>
  readonly close: () => void
}

/** The page that the browser gets, and what the request decides, if anything. */
type Reply = { readonly status: number; readonly sentence: string; readonly outcome?: RedirectAnswer | Error }

const HOST = '127.0.0.1'
const CALLBACK_PATH = '/callback'
/**
 * These codes refuse the app as a client, not just this attempt, so their errors are marked as
 * turned away.
 */
const CLIENT_REFUSALS = ['invalid_client', 'unauthorized_client']
const NOT_THE_ANSWER: Reply = { status: 400, sentence: 'This is not the answer Vellora is waiting for.' }
/**
 * The address of the page holds the sign-in code, so the page is kept out of caches and its
 * address out of referrer headers.
 */
const PAGE_HEADERS = {
  'content-type': 'text/html; charset=utf-8',
  'cache-control': 'no-store',
  'referrer-policy': 'no-referrer',
  connection: 'close',
}

/** Waits on a free loopback port for the browser to come back from a tool's sign-in page. */
export async function listenForRedirect(state: string, timeoutMs: number): Promise<RedirectListener> {
  const { promise: result, resolve, reject } = Promise.withResolvers<RedirectAnswer>()
  // It may fail while the caller is still registering, or after the caller has given up.
  result.catch(() => {})

  const server = createServer((request, response) => {
    const { status, sentence, outcome } = replyTo(request, state)
    // `settle` cuts all connections, so it waits until this response has closed. Otherwise the
    // browser could lose the page halfway. The event also comes when the browser drops the
    // connection, so the outcome is not lost.
    if (outcome) response.once('close', () => settle(outcome))
    response.writeHead(status, PAGE_HEADERS).end(pageOf(sentence))
  })
  // Port 0 has the system pick a free port. An error while listening starts rejects here.
  await once(server.listen(0, HOST), 'listening')
  const timer = setTimeout(() => {
    settle(new Error('The browser did not come back to Vellora in time. Sign in again when you are ready.'))
  }, timeoutMs)

  function close() {
    clearTimeout(timer)
    server.close()
    // `server.close` only stops new connections. One that the browser keeps open would hold the
    // server up without this.
    server.closeAllConnections()
  }

  // A later outcome has no effect, since a promise settles only once.
  function settle(outcome: RedirectAnswer | Error) {
    close()
    if (outcome instanceof Error) reject(outcome)
    else resolve(outcome)
  }

  // The type also allows a string or null, which do not occur for a TCP server that is listening.
  const bound = server.address()
  const port = typeof bound === 'object' ? bound?.port : undefined
  return { redirectUri: `http://${HOST}:${port}${CALLBACK_PATH}`, result, close }
}

function replyTo({ method, url = '' }: IncomingMessage, state: string): Reply {
  const target = URL.parse(url, `http://${HOST}`)
  if (!target) return NOT_THE_ANSWER
  // Browsers ask for other things as well, such as an icon. Those requests get a 404 and the
  // waiting goes on.
  if (method !== 'GET' || target.pathname !== CALLBACK_PATH) return { status: 404, sentence: 'Nothing here.' }
  const query = target.searchParams
  // Comes before `error` and `code` are read, so a request that does not know the state can
  // neither complete the sign-in nor make it fail.
  if (query.get('state') !== state) return NOT_THE_ANSWER
  const error = query.get('error')
  if (error !== null) {
    return {
      status: 200,
      sentence: 'The sign-in was not completed. You can close this tab and go back to Vellora.',
      outcome: pageRefusal(error, query.get('error_description')),
    }
  }
  const code = query.get('code')
  // An empty code is treated like a missing one, and the server keeps waiting.
  if (!code) return NOT_THE_ANSWER
  const issuer = query.get('iss')
  return {
    status: 200,
    sentence: 'Vellora has your answer. You can close this tab and go back to Vellora.',
    outcome: { code, ...(issuer !== null && { issuer }) },
  }
}

/**
 * The first text is for the person, the second for the log. Only the second holds the code and
 * description that the server sent.
 */
function pageRefusal(code: string, description: string | null): Error {
  const error = signInError(
    code === 'access_denied'
      ? 'You did not allow the sign-in, so Vellora did not sign in. Sign in again when you are ready.'
      : 'The sign-in page could not finish the sign-in. Try again.',
    `the sign-in server sent back ${code}${description ? ` (${description})` : ''}`,
  )
  return CLIENT_REFUSALS.includes(code) ? markTurnedAway(error) : error
}

/** Only ever given fixed sentences: nothing of a request is written back. */
function pageOf(sentence: string): string {
  return `<!doctype html><meta charset="utf-8"><title>Vellora</title><p>${sentence}</p>`
}
