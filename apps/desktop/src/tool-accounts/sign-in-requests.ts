/*
 * Builds and sends the HTTP side of an OAuth sign-in: the random values for one attempt, the
 * address the browser opens, and the two POSTs that fetch a client id and then tokens. The values
 * belong together: the code exchange needs the verifier behind the challenge in the address, and
 * the same redirect address that was registered and opened. Both POSTs share one function that
 * turns a network failure or a failure status into a worded error, so its callers judge only the
 * body of a successful answer. Nothing is kept between calls.
 */
import { createHash, randomBytes } from 'node:crypto'
import { type Fields, fieldsOf, isString, isText } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { SITE_ADDRESS } from '@vellora/records/help/site.ts'
import { messageOf } from '../base/error-message.ts'
import { troubleOf, troubleSentence } from '../session/failure-sentences.ts'
import type { ToolAccountRecord } from './accounts.ts'
import { type AuthorizationServer, REQUEST_TIMEOUT_MS } from './discovery.ts'
import { couldNotSignIn, failureText, signInError, signInMayPass, stoppedSignIn } from './sign-in-errors.ts'
import { signInFromTokenResponse, type TokenAnswer } from './stored-sign-in.ts'

type Client = { readonly clientId: string; readonly redirectUri: string }
/**
 * The text is more than a label: it completes "when Vellora asked it to …" in the log detail, and
 * it decides which kind of failure a refusal becomes.
 */
type SignInStep = 'register Vellora' | 'give Vellora a sign-in'

/** A setting of the build: the square logo, 512 pixels wide, that a tool's sign-in page shows. */
const LOGO_ADDRESS = `${SITE_ADDRESS}/logo-512.png`

/** What each request is for, in the sentence and in the log line of one that got no answer. */
const PURPOSES: Readonly<Record<SignInStep, readonly [string, string]>> = {
  'register Vellora': ['sign in', 'register itself'],
  'give Vellora a sign-in': ['finish signing in', 'finish signing in'],
}

export function createPkce(): { readonly verifier: string; readonly challenge: string } {
  // 32 random bytes become 43 base64url characters, the shortest verifier that PKCE permits. Only
  // the challenge passes through the browser; the verifier stays here until the code exchange.
  const verifier = randomBytes(32).toString('base64url')
  return { verifier, challenge: s256Challenge(verifier) }
}

export function s256Challenge(verifier: string): string {
  // The hash covers the verifier's 43 characters, not the 32 bytes behind them, because the server
  // receives the text and hashes that.
  return createHash('sha256').update(verifier, 'ascii').digest('base64url')
}

export function createState(): string {
  return randomBytes(16).toString('base64url')
}

/** The tool's sign-in page, to be opened in the browser. */
export function authorizationAddress(
  account: ToolAccountRecord,
  server: AuthorizationServer,
  request: Client & { readonly challenge: string; readonly state: string },
): string {
  const address = new URL(server.authorizationEndpoint)
  const query = {
    response_type: 'code',
    client_id: request.clientId,
    redirect_uri: request.redirectUri,
    code_challenge: request.challenge,
    code_challenge_method: 'S256',
    state: request.state,
    resource: account.mcpUrl,
    ...scopeOf(account),
  }
  // `set` keeps a query that the endpoint already has and replaces only parameters with these
  // names.
  for (const [name, value] of Object.entries(query)) address.searchParams.set(name, value)
  return address.href
}

/** Registers Vellora as a public client for this one redirect address, and returns its client id. */
export async function registerClient(
  account: ToolAccountRecord,
  server: AuthorizationServer,
  redirectUri: string,
): Promise<string> {
  // `none` is asked for because Vellora holds no client secret. The refresh grant is listed beside
  // the code grant so that the sign-in can later be renewed without the browser.
  const registration = JSON.stringify({
    client_name: 'Vellora',
    client_uri: SITE_ADDRESS,
    logo_uri: LOGO_ADDRESS,
    redirect_uris: [redirectUri],
    grant_types: ['authorization_code', 'refresh_token'],
    response_types: ['code'],
    token_endpoint_auth_method: 'none',
    ...scopeOf(account),
  })
  const answer = await post(account, 'register Vellora', server.registrationEndpoint ?? '', registration)
  // An answer that leaves the method out counts as agreeing to `none`. Only a different one, such
  // as `client_secret_post`, is refused, since every later token request would need a secret.
  const { client_id: clientId, token_endpoint_auth_method: method = 'none' } = fieldsOf(answer)
  const refused = (how: string) =>
    stoppedSignIn(account, 'wouldNotTakeVellora', `${account.name} registered Vellora ${how}.`)
  if (!isText(clientId)) throw refused('without giving it a client ID')
  if (method !== 'none') {
    throw refused(`as a client that signs in with ${method}, and Vellora has no secret to sign in with`)
  }
  return clientId
}

/**
 * Trades the code from the redirect for tokens. The server hashes the verifier and compares it
 * with the challenge from the browser address, so a code without its verifier buys nothing.
 */
export async function exchangeCode(
  account: ToolAccountRecord,
  server: AuthorizationServer,
  request: Client & { readonly code: string; readonly verifier: string },
): Promise<TokenAnswer> {
  const form = new URLSearchParams({
    grant_type: 'authorization_code',
    code: request.code,
    redirect_uri: request.redirectUri,
    client_id: request.clientId,
    code_verifier: request.verifier,
    resource: account.mcpUrl,
  })
  const answer = await post(account, 'give Vellora a sign-in', server.tokenEndpoint, form)
  try {
    // The clock is read after the answer has arrived, and the lifetime counts from there: an
    // `expires_in` of 3600 ends 3,600,000 ms after this moment.
    return signInFromTokenResponse(answer, Date.now())
  } catch (cause) {
    // The status was a success, so the body is at fault, for example a `mac` token. The parser's
    // own sentence becomes the detail.
    throw signInMayPass(account, 'unusableAnswer', messageOf(cause), cause)
  }
}

/** The failure of a registration or token request that the tool answered with a failure status. */
export function refusedSignIn(
  account: ToolAccountRecord,
  status: number,
  step: SignInStep,
  answer: Fields,
): Error {
  const { name } = account
  const { error: code, error_description: description } = answer
  // `invalid_grant` with the description `expired` reads "invalid_grant (expired)"; an answer with
  // neither field reads "no reason".
  const reason = `${isText(code) ? code : 'no reason'}${isString(description) ? ` (${description})` : ''}`
  const detail = `${name} answered ${status} when Vellora asked it to ${step}: ${reason}`
  // Comes before the choice by step, so that an overloaded tool is not taken for one that turned
  // Vellora away: a 503 to a registration only asks the person to try again.
  if (troubleOf(status) === 'busy') {
    return signInError(couldNotSignIn(name, troubleSentence(name, status)), detail)
  }
  // A refused registration would be refused again, while a refused code may pass on the next try,
  // which brings a new code.
  const failure = step === 'register Vellora' ? stoppedSignIn : signInMayPass
  return failure(account, 'wouldNotTakeVellora', detail)
}

async function post(
  account: ToolAccountRecord,
  step: SignInStep,
  address: string,
  body: string | URLSearchParams,
): Promise<unknown> {
  const type = typeof body === 'string' ? 'application/json' : 'application/x-www-form-urlencoded'
  // A redirect makes `fetch` reject, so the code and verifier are not carried on to another
  // address. The time limit also runs while the body is read.
  const response = await fetch(address, {
    method: 'POST',
    headers: { 'content-type': type, accept: 'application/json' },
    body,
    redirect: 'error',
    signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS),
  }).catch((cause: unknown) => {
    const [purpose, logged] = PURPOSES[step]
    throw signInError(
      sentence(
        "Vellora could not reach {service} to {what}. Check this computer's internet connection, then try again.",
        { service: account.name, what: asSentence(purpose) },
      ),
      `Vellora could not reach ${account.name} to ${logged}: ${failureText(cause)}`,
      cause,
    )
  })
  // A body that is not JSON or breaks off becomes `undefined`, so that a failure status is still
  // reported as such. After a success status, the caller finds no usable fields and throws.
  const answer: unknown = await response.json().catch(() => undefined)
  if (!response.ok) throw refusedSignIn(account, response.status, step, fieldsOf(answer))
  return answer
}

function scopeOf({ scopes }: ToolAccountRecord): { readonly scope?: string } {
  // Without scopes the parameter is left out instead of sent empty; `['read', 'write']` becomes
  // `read write`.
  return scopes.length === 0 ? {} : { scope: scopes.join(' ') }
}
