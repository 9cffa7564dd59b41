/*
 * Keeps an account's stored sign-in usable by trading its refresh token for new tokens when it
 * nears its end or the tool refuses its access token. `currentSignIn` reads the store, joins a
 * renewal under way or starts one through `renewOnce`, and `keep` writes the outcome. Two maps
 * hold the state shared within the process: renewals still running, and renewed sign-ins not yet
 * written. A refusal that is final ends the stored sign-in, while other trouble is thrown with a
 * mark and leaves it as it was. `signInTokens` wraps this for one connection.
 */
import { setTimeout as waitFor } from 'node:timers/promises'
import { fieldsOf, isOneOf } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { CredentialVault } from '../session/credential-store.ts'
import { troubleOf } from '../session/failure-sentences.ts'
import { secureAddress } from '../session/secure-address.ts'
import type { ToolAccountRecord } from './accounts.ts'
import { discoverAuthorizationServer, REQUEST_TIMEOUT_MS } from './discovery.ts'
import { callError } from './mcp-errors.ts'
import { failureText } from './sign-in-errors.ts'
import {
  canBeRenewed,
  endedSignIn,
  loadSignIn,
  renewedSignIn,
  SIGN_IN_MARGIN_MS,
  type StoredSignIn,
  signInFromTokenResponse,
  signInHasEnded,
  signInKey,
  signInText,
  type TokenAnswer,
} from './stored-sign-in.ts'

/** The answers by which a sign-in server says that a sign-in is over. */
const REFUSAL_CODES = [
  'invalid_grant',
  'invalid_client',
  'unauthorized_client',
  'unsupported_grant_type',
  'invalid_scope',
  'invalid_request',
  'invalid_target',
] as const

/**
 * With the 0 that `keep` adds, this makes three writes, 100 and 200 ms apart.
 */
const KEEP_WAITS_MS = [100, 200]

/**
 * `exclusive` is optional; a store without it has no turns between processes, just the sharing
 * within this one.
 */
export type SignInStore = Pick<CredentialVault, 'get' | 'set'> & Partial<Pick<CredentialVault, 'exclusive'>>

export type RenewalOptions = {
  /** A sign-in that ends sooner is renewed first. */
  readonly marginMs?: number
  /** The access token that the tool refused. */
  readonly rejected?: string
  readonly now?: () => number
  readonly logger?: WarningLog
}

/** Where a connection to a tool gets its access tokens. */
export type TokenSource = {
  readonly current: () => Promise<string>
  /** Another token than the refused one; `undefined` when there is none. */
  readonly renew: (rejected: string) => Promise<string | undefined>
}

type SignInNow = Promise<StoredSignIn | undefined>
/** A renewed sign-in that the credential store would not take, and the stored one that it replaces. */
type Unsaved = { readonly before: StoredSignIn; readonly renewed: StoredSignIn }
/**
 * `refused` means that the sign-in is over. Trouble that may pass is thrown instead.
 */
type Traded = { readonly renewed: StoredSignIn } | { readonly refused: string }

/**
 * Both maps go by the store object and then the account's key, so callers share a renewal only
 * when they pass the same store object. The weak keys let the entries go together with their
 * store.
 */
const flights = new WeakMap<SignInStore, Map<string, SignInNow>>()
const unsaved = new WeakMap<SignInStore, Map<string, Unsaved>>()

/** The account's sign-in, renewed first when it has to be. However many ask at once, it is renewed once. */
export async function currentSignIn(
  account: ToolAccountRecord,
  store: SignInStore,
  options: RenewalOptions = {},
): SignInNow {
  const { marginMs = SIGN_IN_MARGIN_MS, rejected, now = Date.now } = options
  // After a refusal the end time does not matter, just whether the stored token is still the
  // refused one. If `old` was refused and `new` is stored, somebody has renewed already and `new`
  // is returned.
  const needsRenewal = (signIn: StoredSignIn) =>
    rejected === undefined ? signInHasEnded(signIn, now(), marginMs) : signIn.accessToken === rejected
  const signIn = await readSignIn(account, store)
  // A sign-in that cannot be renewed is returned even when it has ended; callers must be ready for
  // that.
  if (!signIn || !canBeRenewed(signIn) || !needsRenewal(signIn)) return signIn

  const key = signInKey(account)
  // No `await` may come between this lookup and the `set` below, or two callers could each start a
  // renewal and spend the same refresh token.
  const underWay = mapOf(flights, store)
  const flight =
    underWay.get(key) ??
    renewOnce(account, store, needsRenewal, options).finally(() => {
      // Runs after a failure as well, so the next caller can try afresh.
      underWay.delete(key)
    })
  underWay.set(key, flight)
  return flight
}

/** The tokens of one connection, from the sign-in that its caller has read. */
export function signInTokens(
  account: ToolAccountRecord,
  store: SignInStore,
  initial: StoredSignIn,
  options: Omit<RenewalOptions, 'rejected'> = {},
): TokenSource {
  const { marginMs = SIGN_IN_MARGIN_MS, now = Date.now } = options
  let latest = initial

  return {
    async current() {
      if (canBeRenewed(latest) && signInHasEnded(latest, now(), marginMs)) {
        // Renewal starts before the token's end, so when it fails for now the token in hand may
        // still work and is used. Other errors go through.
        const renewed = await currentSignIn(account, store, options).catch((error: unknown) => {
          if (wasRenewalFailure(error)) return undefined
          throw error
        })
        latest = renewed ?? latest
      }
      return latest.accessToken
    },
    async renew(rejected) {
      // Unlike `current`, this lets a failed renewal through, because the token in hand has just
      // been refused.
      const renewed = await currentSignIn(account, store, { ...options, rejected })
      // The same token comes back when the sign-in cannot be renewed, and sending it again would
      // bring the same refusal.
      if (!renewed || renewed.accessToken === rejected) return undefined
      latest = renewed
      return latest.accessToken
    },
  }
}

/**
 * Looks for the mark set by `renewalFailure`, which sets these errors apart from others made by
 * `callError`.
 */
export function wasRenewalFailure(error: unknown): boolean {
  return fieldsOf(error).renewalFailed === true
}

/** Processes take turns, and each looks first whether another has renewed the sign-in meanwhile. */
function renewOnce(
  account: ToolAccountRecord,
  store: SignInStore,
  needsRenewal: (signIn: StoredSignIn) => boolean,
  { now = Date.now, logger }: RenewalOptions,
): SignInNow {
  const renew = async () => {
    // Read again inside the turn: another process may have renewed while this one waited, and its
    // refresh token must not be traded a second time.
    const before = await readSignIn(account, store)
    if (!before || !needsRenewal(before) || !canBeRenewed(before)) return before
    const traded = await trade(account, before, now())
    // The trade takes time, and a sign-out or a new sign-in meanwhile must win. If the stored
    // tokens are no longer those traded, the outcome is dropped and the store's state returned.
    const stored = await readSignIn(account, store)
    const isSame = stored?.refreshToken === before.refreshToken && stored?.accessToken === before.accessToken
    if (!stored || !isSame) return stored
    if ('renewed' in traded) return keep(account, store, before, traded.renewed)
    // The ended sign-in goes through `keep` as well, so a locked store does not lose the ending.
    const ended = await keep(account, store, before, endedSignIn(before, now()))
    const line = `${account.name}'s sign-in could not be renewed, so it has ended: ${traded.refused}.`
    createWarnings(logger).warn(line)
    return ended
  }
  return store.exclusive ? store.exclusive(signInKey(account), renew) : renew()
}

/** Trades the refresh token for a new access token. */
async function trade(account: ToolAccountRecord, before: StoredSignIn, now: number): Promise<Traded> {
  const { name, mcpUrl } = account
  // The client ID set on the account goes before the one kept with the sign-in.
  const clientId = account.clientId ?? before.clientId
  if (clientId === undefined) {
    return { refused: 'the sign-in has no client ID kept, which getting a new token needs' }
  }
  const endpoint = await tokenEndpoint(account, before)
  // An unusable stored endpoint ends the sign-in without any request.
  if ('refused' in endpoint) return endpoint
  const response = await fetch(endpoint.address, {
    method: 'POST',
    headers: { accept: 'application/json' },
    body: new URLSearchParams({
      grant_type: 'refresh_token',
      refresh_token: before.refreshToken ?? '',
      client_id: clientId,
      resource: mcpUrl,
    }),
    // The refresh token must not be sent on to another address.
    redirect: 'error',
    signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS),
  }).catch((cause: unknown) => {
    const detail = `Vellora got no answer from ${name}'s sign-in server to renew its sign-in: ${failureText(cause)}`
    throw renewalFailure(account, detail, cause)
  })
  // A body that is not JSON becomes `undefined`: `readTokens` judges it after a success, and after
  // a failure it simply yields no code.
  const body: unknown = await response.json().catch(() => undefined)
  if (response.ok) {
    return { renewed: renewedSignIn(before, readTokens(account, body, now), endpoint.address) }
  }
  const { error } = fieldsOf(body)
  // A code is quoted only if it is in the list, so other text from the server stays out of the
  // log.
  const code = isOneOf(REFUSAL_CODES, error) ? ` (${error})` : ''
  const answered = `${name}'s sign-in server answered ${response.status}${code} when Vellora renewed its sign-in`
  // A 400 with `invalid_grant` ends the sign-in. The same code with 503 does not, because a busy
  // server's word is not taken as final.
  if (code !== '' && troubleOf(response.status) !== 'busy') return { refused: answered }
  throw renewalFailure(account, answered)
}

async function tokenEndpoint(
  account: ToolAccountRecord,
  { tokenEndpoint: stored }: StoredSignIn,
): Promise<{ readonly address: string } | { readonly refused: string }> {
  // A stored endpoint is checked again before use and, if it fails, not replaced by discovery;
  // discovery is for sign-ins that have none stored.
  if (stored !== undefined) {
    try {
      return { address: secureAddress(account, 'token endpoint', stored).href }
    } catch (error) {
      return { refused: failureText(error) }
    }
  }
  const server = await discoverAuthorizationServer(account).catch((cause: unknown) => {
    const detail = `Vellora could not find ${account.name}'s token endpoint to renew its sign-in: ${failureText(cause)}`
    throw renewalFailure(account, detail, cause)
  })
  return { address: server.tokenEndpoint }
}

/**
 * Turns an unusable answer into a renewal failure, so that `current` can go on with the old token.
 */
function readTokens(account: ToolAccountRecord, body: unknown, now: number): TokenAnswer {
  try {
    return signInFromTokenResponse(body, now)
  } catch (cause) {
    const detail = `${account.name}'s answer to renewing its sign-in was not one Vellora can use: ${failureText(cause)}`
    throw renewalFailure(account, detail, cause)
  }
}

/**
 * A tool may take each refresh token once. So a renewed sign-in that the credential store would not take is used all
 * the same, and written later.
 */
async function keep(
  account: ToolAccountRecord,
  store: SignInStore,
  before: StoredSignIn,
  renewed: StoredSignIn,
): Promise<StoredSignIn> {
  const key = signInKey(account)
  // Noted before the first write, so that it is already there for `readSignIn` if all the writes
  // fail. It is held in memory alone and is gone when the process ends.
  mapOf(unsaved, store).set(key, { before, renewed })
  for (const waitMs of [...KEEP_WAITS_MS, 0]) {
    const isKept = await store.set(key, signInText(renewed)).then(
      () => true,
      () => false,
    )
    if (isKept) {
      mapOf(unsaved, store).delete(key)
      break
    }
    await waitFor(waitMs)
  }
  return renewed
}

/**
 * Each read also settles what is waiting. While the store still holds the sign-in that was
 * replaced, the renewed one is returned and its write tried again; if the store holds anything
 * else, the waiting one is dropped so that it cannot undo a sign-out.
 */
async function readSignIn(account: ToolAccountRecord, store: SignInStore): SignInNow {
  const key = signInKey(account)
  const stored = await loadSignIn(account, store)
  const waiting = mapOf(unsaved, store).get(key)
  if (!waiting) return stored
  if (stored && signInText(stored) === signInText(waiting.before)) {
    return keep(account, store, waiting.before, waiting.renewed)
  }
  // Signed out, or in again.
  mapOf(unsaved, store).delete(key)
  return stored
}

function renewalFailure(account: ToolAccountRecord, detail: string, cause?: unknown): Error {
  const form = 'Vellora could not renew its sign-in to {name} just now. Try again in a moment.'
  // Nothing was run at the tool, so `mayHaveRun` is false and `retryable` must be given.
  const error = callError(sentence(form, { name: account.name }), false, { retryable: true, detail, cause })
  return Object.assign(error, { renewalFailed: true })
}

function mapOf<Value>(
  maps: WeakMap<SignInStore, Map<string, Value>>,
  store: SignInStore,
): Map<string, Value> {
  const map = maps.get(store) ?? new Map<string, Value>()
  // Registered at once, so what a caller changes in the returned map is seen by the next one to
  // ask.
  maps.set(store, map)
  return map
}
