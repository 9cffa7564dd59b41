import { sentence } from '@vellora/records/core/sentence.ts'
import type { SecretStore } from '../session/chunked-credential-store.ts'
import type { CredentialVault } from '../session/credential-store.ts'
import { withoutTrailingSlash } from '../session/secure-address.ts'
import type { ToolAccountRecord } from './accounts.ts'
import { type AuthorizationServer, discoverAuthorizationServer } from './discovery.ts'
import { listenForRedirect, type RedirectAnswer } from './loopback-redirect.ts'
import { failureText, signInError, stoppedSignIn } from './sign-in-errors.ts'
import {
  authorizationAddress,
  createPkce,
  createState,
  exchangeCode,
  registerClient,
} from './sign-in-requests.ts'
import { loadSignIn, signInKey, signInText } from './stored-sign-in.ts'

export type SignInOptions = {
  readonly store: CredentialVault
  /** Rejects when the system's browser cannot be opened. */
  readonly openBrowser: (address: string) => Promise<unknown>
  readonly signal?: AbortSignal
  /** For the browser to come back, counted from when the listener opens. */
  readonly timeoutMs?: number
}

const DEFAULT_TIMEOUT_MS = 300_000
const STOPPED = 'The sign-in was stopped.'

/** OAuth 2.1 with PKCE and a loopback redirect. A sign-in that fails or is stopped leaves the stored one as it was. */
export async function signInToToolAccount(account: ToolAccountRecord, options: SignInOptions): Promise<void> {
  const { store, openBrowser, signal, timeoutMs = DEFAULT_TIMEOUT_MS } = options
  const server = await discoverAuthorizationServer(account)
  const { verifier, challenge } = createPkce()
  const state = createState()
  const { redirectUri, result, close } = await listenForRedirect(state, timeoutMs)
  try {
    const clientId = account.clientId ?? (await registerClient(account, server, redirectUri))
    // A page opened now would lead back to a closed port.
    if (signal?.aborted) throw new Error(STOPPED)
    await openBrowser(
      authorizationAddress(account, server, { clientId, redirectUri, challenge, state }),
    ).catch((cause: unknown) => {
      throw noBrowser(account, cause)
    })
    const answer = await unlessStopped(result, signal)
    checkIssuer(account, server, answer)
    const tokens = await exchangeCode(account, server, { clientId, redirectUri, code: answer.code, verifier })
    const registered = account.clientId === undefined && { clientId }
    const text = signInText({ ...tokens, ...registered, tokenEndpoint: server.tokenEndpoint })
    const key = signInKey(account)
    await store.exclusive(key, async () => {
      if (signal?.aborted) throw new Error(STOPPED)
      await store.set(key, text)
    })
  } finally {
    close()
  }
}

/** Whether a readable sign-in is stored, ended or not. */
export async function isConnected(
  account: Pick<ToolAccountRecord, 'id'>,
  store: Pick<SecretStore, 'get'>,
): Promise<boolean> {
  return (await loadSignIn(account, store)) !== undefined
}

/** Under the lock, so that a renewal or a sign-in that is just being written cannot bring it back. */
export function signOutOfToolAccount(account: ToolAccountRecord, store: CredentialVault): Promise<void> {
  const key = signInKey(account)
  return store.exclusive(key, () => store.delete(key))
}

function unlessStopped(
  answer: Promise<RedirectAnswer>,
  signal: AbortSignal | undefined,
): Promise<RedirectAnswer> {
  return new Promise((resolve, reject) => {
    const stop = () => reject(new Error(STOPPED))
    if (signal?.aborted) stop()
    signal?.addEventListener('abort', stop, { once: true })
    answer.then(resolve, reject)
  })
}

/** RFC 9207: a code from another server is never sent to this one. */
function checkIssuer(
  account: ToolAccountRecord,
  server: AuthorizationServer,
  { issuer }: RedirectAnswer,
): void {
  const sender = issuer === undefined ? undefined : withoutTrailingSlash(issuer)
  if (sender === server.issuer || (sender === undefined && !server.sendsIssuer)) return
  const from = sender ?? 'a sign-in server that did not say who it is'
  const detail = `The answer came from ${from}, not from the issuer ${server.issuer} that Vellora asked.`
  throw stoppedSignIn(account, 'notItsOwn', detail)
}

function noBrowser({ name }: ToolAccountRecord, cause: unknown): Error {
  return signInError(
    sentence(
      'Vellora could not open your browser to sign in to {name}. Check that this computer has a default web browser, then try again.',
      { name },
    ),
    `The browser could not be opened: ${failureText(cause)}`,
    cause,
  )
}
