/*
 * Follows two hops from a tool's MCP address to its sign-in endpoints: the tool's own metadata
 * names a sign-in server, and that server's metadata names the endpoints. Each document must say
 * that it belongs to the address it was sought for, and the addresses found on the way go through
 * `secureSignInAddress` before they are used. Requests go through `reach`, which turns network
 * failures into sign-in errors. A document that is missing is told apart from one that fails a
 * check: the first is thrown with `signInMayPass`, the second with `stoppedSignIn`.
 */
import { isAbsent, isRecord, isText, isTextList } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { secureAddress, withoutTrailingSlash } from '../session/secure-address.ts'
import type { ToolAccountRecord } from './accounts.ts'
import { failureText, signInError, signInMayPass, stoppedSignIn } from './sign-in-errors.ts'

/** How long a sign-in server may take for an answer. */
export const REQUEST_TIMEOUT_MS = 30_000

/** Where a tool has its people sign in. */
export type AuthorizationServer = {
  readonly issuer: string
  readonly authorizationEndpoint: string
  readonly tokenEndpoint: string
  /** It names itself when it sends the person back. */
  readonly sendsIssuer: boolean
  /** For a tool at which Vellora registers. */
  readonly registrationEndpoint?: string
}

/**
 * The values stay unknown until they are checked, since the document comes from the network.
 */
type Metadata = Readonly<Record<string, unknown>>

/** Finds a tool's sign-in server from its MCP address alone, and refuses one that allows no safe sign-in. */
export async function discoverAuthorizationServer(account: ToolAccountRecord): Promise<AuthorizationServer> {
  const { name, clientId } = account
  const server = secureSignInAddress(account, 'sign-in server address', await serverAddress(account))
  const path = withoutTrailingSlash(server.pathname)
  // Servers publish their settings in different places. For a server at `/tenant`, the first two
  // addresses end in `/tenant` after the well-known part, and the third starts with `/tenant`
  // before it.
  const metadata = await firstDocument(account, [
    `${server.origin}/.well-known/oauth-authorization-server${path}`,
    `${server.origin}/.well-known/openid-configuration${path}`,
    `${withoutTrailingSlash(server.href)}/.well-known/openid-configuration`,
  ])
  if (!metadata) {
    const detail = `Vellora could not find ${name}'s sign-in settings at ${server.href}.`
    throw signInMayPass(account, 'notFound', detail)
  }
  const issuer = withoutTrailingSlash(server.href)
  // Settings that name another issuer would send the person to endpoints of a different server.
  // Both sides lose a trailing slash first, so `/tenant/` matches `/tenant`. A missing issuer
  // becomes the text "undefined", which matches no address.
  if (withoutTrailingSlash(String(metadata.issuer)) !== issuer) {
    const detail = `${name}'s sign-in settings are for the issuer ${metadata.issuer}, not ${issuer}.`
    throw stoppedSignIn(account, 'notItsOwn', detail)
  }
  const endpoint = (what: string, address: unknown) => secureSignInAddress(account, what, address).href
  const found = {
    issuer,
    authorizationEndpoint: endpoint('authorization endpoint', metadata.authorization_endpoint),
    tokenEndpoint: endpoint('token endpoint', metadata.token_endpoint),
    sendsIssuer: metadata.authorization_response_iss_parameter_supported === true,
  }
  // This has to come before the registration endpoint is read below. A server without one is then
  // reported as not accepting the app, not as having a bad address.
  checkSafety(account, metadata)
  return clientId === undefined
    ? { ...found, registrationEndpoint: endpoint('registration endpoint', metadata.registration_endpoint) }
    : found
}

/**
 * The account's client ID decides what is asked of the server. With one, the server must take
 * client ID metadata documents; without one, it must offer registration. PKCE with S256 is needed
 * in both cases.
 */
function checkSafety(account: ToolAccountRecord, metadata: Metadata): void {
  const { name, clientId } = account
  const methods = metadata.code_challenge_methods_supported
  // A server that lists no methods is refused like one that lists only `plain`: silence does not
  // count as support.
  if (!isTextList(methods) || !methods.includes('S256')) {
    const detail = `${name}'s sign-in server does not say it takes PKCE with S256, and Vellora will not sign in without it.`
    throw stoppedSignIn(account, 'noSafetyCheck', detail)
  }
  if (clientId !== undefined && metadata.client_id_metadata_document_supported !== true) {
    const detail = `${name}'s sign-in server does not take client ID metadata documents, which is how Vellora identifies itself.`
    throw stoppedSignIn(account, 'wouldNotTakeVellora', detail)
  }
  if (clientId === undefined && isAbsent(metadata.registration_endpoint)) {
    const detail = `${name}'s sign-in server has no registration endpoint, and Vellora has no client ID of its own to give it.`
    throw stoppedSignIn(account, 'wouldNotTakeVellora', detail)
  }
}

/** The sign-in server that the tool itself names. */
async function serverAddress(account: ToolAccountRecord): Promise<string> {
  const { name, mcpUrl } = account
  const mcp = secureSignInAddress(account, 'MCP address', mcpUrl)
  const wellKnown = `${mcp.origin}/.well-known/oauth-protected-resource`
  const advertised = await advertisedMetadata(account, mcp)
  // From the most specific to the most general: the address the tool advertised, the well-known
  // address with the MCP path, then the one for the whole host. For a path of `/mcp`, the second
  // ends in `oauth-protected-resource/mcp`.
  const candidates = [
    ...(advertised === undefined ? [] : [advertised]),
    `${wellKnown}${withoutTrailingSlash(mcp.pathname)}`,
    wellKnown,
  ]
  for (const candidate of candidates) {
    const address = secureSignInAddress(account, 'protected resource metadata address', candidate)
    const metadata = await readDocument(account, address.href)
    // Only a missing document leads on to the next candidate. The first one found decides: if it
    // is for another resource or names no server, the search ends with an error.
    if (!metadata) continue
    if (withoutTrailingSlash(String(metadata.resource)) !== withoutTrailingSlash(mcpUrl)) {
      const detail = `The sign-in settings at ${candidate} are for ${metadata.resource}, not for ${mcpUrl}.`
      throw stoppedSignIn(account, 'notItsOwn', detail)
    }
    const servers = metadata.authorization_servers
    // Only the first server in the list is considered, even if there are more.
    const first: unknown = Array.isArray(servers) ? servers[0] : undefined
    if (isText(first)) return first
    throw signInMayPass(account, 'notFound', `${name} does not name a sign-in server at ${candidate}.`)
  }
  const detail = `Vellora could not find where to sign in to ${name}: ${mcpUrl} did not point to its sign-in settings.`
  throw signInMayPass(account, 'notFound', detail)
}

/** A call without a sign-in is refused with the address of the settings to sign in by. */
async function advertisedMetadata(account: ToolAccountRecord, mcp: URL): Promise<string | undefined> {
  // The ping carries no token on purpose, to draw out the refusal. The status is not looked at,
  // since only the header matters.
  const response = await reach(account, mcp.href, {
    method: 'POST',
    headers: { 'content-type': 'application/json', accept: 'application/json, text/event-stream' },
    body: JSON.stringify({ jsonrpc: '2.0', id: 0, method: 'ping' }),
  })
  // The body is of no use here, and cancelling it frees the connection.
  await response.body?.cancel()
  // Only the quoted form of the parameter is read. Without the header or the parameter the result
  // is undefined, and the caller goes on with the well-known addresses. The value comes from the
  // network, so the caller checks it before fetching it.
  return /\bresource_metadata="([^"]+)"/.exec(response.headers.get('www-authenticate') ?? '')?.[1]
}

async function firstDocument(
  account: ToolAccountRecord,
  addresses: readonly string[],
): Promise<Metadata | undefined> {
  // The addresses are asked one after another, so a later one gets no request once an earlier one
  // has answered.
  for (const address of addresses) {
    const found = await readDocument(account, address)
    if (found) return found
  }
  return undefined
}

/**
 * An error status, a body that is not JSON and JSON that is not a record all count as no document,
 * so the caller can try the next address. Only a failed request throws.
 */
async function readDocument(account: ToolAccountRecord, address: string): Promise<Metadata | undefined> {
  const response = await reach(account, address, { headers: { accept: 'application/json' } })
  const body: unknown = await response.json().catch(() => undefined)
  return response.ok && isRecord(body) ? body : undefined
}

async function reach(account: ToolAccountRecord, address: string, request: RequestInit): Promise<Response> {
  const signal = AbortSignal.timeout(REQUEST_TIMEOUT_MS)
  // A redirect fails the request, because it could lead to an address that has not passed the
  // check. An HTTP error status is not a failure here and comes back as a response. The time limit
  // also covers the reading of the body, where `readDocument` takes a failure as no document.
  return fetch(address, { ...request, redirect: 'error', signal }).catch((cause: unknown) => {
    const { name } = account
    throw signInError(
      sentence("Vellora could not reach {name}. Check this computer's internet connection, then try again.", {
        name,
      }),
      `Vellora could not reach ${name} at ${address}: ${failureText(cause)}`,
      cause,
    )
  })
}

/**
 * Gives a refused address the form of a sign-in error, and hands the original error along with it.
 */
function secureSignInAddress(account: ToolAccountRecord, what: string, address: unknown): URL {
  try {
    return secureAddress(account, what, address)
  } catch (error) {
    throw stoppedSignIn(account, 'unsafeAddress', failureText(error), error)
  }
}
