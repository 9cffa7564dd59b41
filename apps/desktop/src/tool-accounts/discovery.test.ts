/*
 * Runs the discovery of a sign-in server against a local test service that serves both settings
 * documents itself. The first test leaves the documents as they are and expects a complete result.
 * Each table row changes one field of one document and expects an error with a certain text,
 * marked as turned away.
 */
import { expect, test } from 'vitest'
import { startTestService } from '../session/fixtures/test-service.ts'
import { discoverAuthorizationServer } from './discovery.ts'

const SERVER = {
  authorization_endpoint: 'https://sign-in.example/authorize',
  token_endpoint: 'https://sign-in.example/token',
  registration_endpoint: 'https://sign-in.example/register',
  code_challenge_methods_supported: ['S256'],
}

/** A tool whose sign-in settings lie at one address, and those of its server at another. */
async function startTool(server: object, resource: object = {}) {
  // The handler reads `service` only when a request comes in. By then it has been assigned, so the
  // documents can hold the service's own address.
  const service = await startTestService(({ route }) => {
    const { address } = service
    const documents: Record<string, unknown> = {
      'GET /.well-known/oauth-protected-resource': {
        resource: `${address}/mcp/`,
        authorization_servers: [`${address}/tenant/`],
        ...resource,
      },
      'GET /tenant/.well-known/openid-configuration': { issuer: `${address}/tenant`, ...SERVER, ...server },
    }
    // The other well-known addresses answer 404, so a successful search has worked through its
    // fallbacks: the resource address without the MCP path, then the OpenID address below the
    // tenant path.
    return route in documents ? { status: 200, json: documents[route] } : { status: 404, json: {} }
  })
  // Without a client ID, discovery needs a registration endpoint.
  return { id: 'fal', name: 'fal', mcpUrl: `${service.address}/mcp`, scopes: [] } as const
}

test("a tool's sign-in server is found from its MCP address alone", async () => {
  const account = await startTool({})
  // The service names `/tenant/` and the settings say `/tenant`. The issuer comes out without the
  // slash.
  expect(await discoverAuthorizationServer(account)).toEqual({
    issuer: account.mcpUrl.replace('mcp', 'tenant'),
    authorizationEndpoint: 'https://sign-in.example/authorize',
    tokenEndpoint: 'https://sign-in.example/token',
    registrationEndpoint: 'https://sign-in.example/register',
    sendsIssuer: false,
  })
})

// The first object is spread over the server's settings and the second over the tool's own. An
// empty list of servers is a document that was found but leads nowhere.
test.each([
  [{}, { resource: 'https://other.example/mcp' }, "not fal's own"],
  [{}, { authorization_servers: [] }, 'could not be found'],
  [{ issuer: 'https://other.example' }, {}, "not fal's own"],
  [{ token_endpoint: 'http://sign-in.example/token' }, {}, 'not safe to use'],
  [{ code_challenge_methods_supported: ['plain'] }, {}, 'missing a safety check'],
  [{ registration_endpoint: null }, {}, 'would not accept Vellora'],
])('a server with %j, or settings with %j, is not signed in to', async (server, resource, why) => {
  const account = await startTool(server, resource)
  await expect(discoverAuthorizationServer(account)).rejects.toMatchObject({
    message: expect.stringContaining(why),
    turnedAway: true,
  })
})
