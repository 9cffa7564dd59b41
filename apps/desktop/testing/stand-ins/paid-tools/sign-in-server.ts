import { randomBytes } from 'node:crypto'
import { InvalidGrantError, InvalidTokenError } from '@modelcontextprotocol/sdk/server/auth/errors.js'
import { metadataHandler } from '@modelcontextprotocol/sdk/server/auth/handlers/metadata.js'
import { requireBearerAuth } from '@modelcontextprotocol/sdk/server/auth/middleware/bearerAuth.js'
import type { OAuthServerProvider } from '@modelcontextprotocol/sdk/server/auth/provider.js'
import {
  createOAuthMetadata,
  getOAuthProtectedResourceMetadataUrl,
  mcpAuthRouter,
} from '@modelcontextprotocol/sdk/server/auth/router.js'
import type { OAuthClientInformationFull } from '@modelcontextprotocol/sdk/shared/auth.js'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import express from 'express'
import { CLIENT_ID_DOCUMENT, type ToolAccountRecord } from '../../../src/tool-accounts/accounts.ts'

type Grant = { readonly clientId: string; readonly resource: string }
type Code = Grant & { readonly challenge: string; readonly redirectUri: string }

/** Every token and key of the stand-in begins so, so that a test can search for leaks. */
export const SECRET_PREFIX = 'stand-in-secret-'

const TOKEN_LIFE_MS = 8 * HOUR_MS

/** The product's site cannot be reached from here, so the document that it would serve is known already. */
const CLIENT_DOCUMENT: OAuthClientInformationFull = {
  client_id: CLIENT_ID_DOCUMENT,
  redirect_uris: ['http://127.0.0.1/callback'],
  token_endpoint_auth_method: 'none',
}

/** One OAuth server for all the tools. A token is good for one tool, and a refresh token for one use. */
export function signInServer(address: string, accounts: readonly ToolAccountRecord[]) {
  const issuerUrl = new URL(address)
  const clients = new Map([[CLIENT_ID_DOCUMENT, CLIENT_DOCUMENT]])
  const codes = new Map<string, Code>()
  const accessTokens = new Map<string, Grant & { readonly expiresAt: number }>()
  const refreshTokens = new Map<string, Grant>()

  function issue({ clientId, resource }: Grant) {
    const [access_token, refresh_token] = [newSecret(), newSecret()]
    accessTokens.set(access_token, { clientId, resource, expiresAt: (Date.now() + TOKEN_LIFE_MS) / 1000 })
    refreshTokens.set(refresh_token, { clientId, resource })
    return { access_token, refresh_token, token_type: 'Bearer', expires_in: TOKEN_LIFE_MS / 1000 }
  }

  const provider: OAuthServerProvider = {
    clientsStore: {
      getClient: id => clients.get(id),
      registerClient(given) {
        const client = { client_id: randomBytes(8).toString('hex'), ...given }
        clients.set(client.client_id, client)
        return client
      },
    },
    async authorize({ client_id: clientId }, { state = '', codeChallenge, redirectUri, resource }, response) {
      const account = accounts.find(({ mcpUrl }) => mcpUrl === resource?.href)
      if (!account) throw new InvalidGrantError('Unknown resource')
      const code = randomBytes(16).toString('hex')
      codes.set(code, { clientId, resource: account.mcpUrl, challenge: codeChallenge, redirectUri })
      const back = (answer: Record<string, string>) =>
        `${new URL(redirectUri)}?${new URLSearchParams({ ...answer, state, iss: issuerUrl.href })}`
      response.send(consentPage(account.name, back({ code }), back({ error: 'access_denied' })))
    },
    challengeForAuthorizationCode: async (_, code) => codes.get(code)?.challenge ?? '',
    async exchangeAuthorizationCode(client, code, _, redirectUri, resource) {
      const grant = redeemed(codes, code, client, resource)
      if (grant.redirectUri !== redirectUri) throw new InvalidGrantError('Another redirect address')
      return issue(grant)
    },
    exchangeRefreshToken: async (client, token, _, resource) =>
      issue(redeemed(refreshTokens, token, client, resource)),
    async verifyAccessToken(token) {
      const grant = accessTokens.get(token)
      if (!grant) throw new InvalidTokenError('Unknown token')
      return { ...grant, token, scopes: [], resource: new URL(grant.resource) }
    },
  }

  const router = express.Router()
  // Before the SDK's own, which announce neither client-id documents nor more than one resource.
  router.use(
    '/.well-known/oauth-authorization-server',
    metadataHandler({
      ...createOAuthMetadata({ provider, issuerUrl }),
      client_id_metadata_document_supported: true,
      authorization_response_iss_parameter_supported: true,
    }),
  )
  for (const { mcpUrl } of accounts) {
    const { pathname } = new URL(getOAuthProtectedResourceMetadataUrl(new URL(mcpUrl)))
    router.use(pathname, metadataHandler({ resource: mcpUrl, authorization_servers: [issuerUrl.href] }))
  }
  const unlimited = { rateLimit: false } as const
  router.use(
    mcpAuthRouter({
      provider,
      issuerUrl,
      authorizationOptions: unlimited,
      tokenOptions: unlimited,
      clientRegistrationOptions: unlimited,
    }),
  )

  return {
    router,
    guard: ({ mcpUrl }: ToolAccountRecord) =>
      requireBearerAuth({
        verifier: provider,
        expectedResource: new URL(mcpUrl),
        resourceMetadataUrl: getOAuthProtectedResourceMetadataUrl(new URL(mcpUrl)),
      }),
    /** Tokens without the browser. */
    grant: ({ mcpUrl }: ToolAccountRecord) => issue({ clientId: CLIENT_ID_DOCUMENT, resource: mcpUrl }),
    expireTokens: ({ mcpUrl }: ToolAccountRecord) => forget(accessTokens, mcpUrl),
    withdrawRefreshTokens: ({ mcpUrl }: ToolAccountRecord) => forget(refreshTokens, mcpUrl),
  }
}

export function newSecret(): string {
  return `${SECRET_PREFIX}${randomBytes(16).toString('hex')}`
}

function redeemed<Kept extends Grant>(
  kept: Map<string, Kept>,
  secret: string,
  client: OAuthClientInformationFull,
  resource: URL | undefined,
): Kept {
  const grant = kept.get(secret)
  kept.delete(secret)
  if (grant?.clientId === client.client_id && grant.resource === resource?.href) return grant
  throw new InvalidGrantError('Not granted')
}

function forget(tokens: Map<string, Grant>, resource: string): void {
  for (const [token, grant] of tokens) if (grant.resource === resource) tokens.delete(token)
}

function consentPage(name: string, allow: string, deny: string): string {
  return `<!doctype html><html lang="en"><meta charset="utf-8"><title>${name} (stand-in)</title>
<body style="font: 16px/1.5 system-ui; max-width: 28em; margin: 15vh auto">
<h1>Let Vellora use ${name}?</h1>
<p>This is a stand-in for ${name} on this computer. It needs no account, and nothing that it sells costs money.</p>
<p><a id="allow" href="${allow}">Allow</a> · <a id="deny" href="${deny}">Deny</a></p>`
}
