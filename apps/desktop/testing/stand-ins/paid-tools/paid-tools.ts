/** Stands in for every paid tool, in this process: their sign-in, their MCP servers, HeyGen's API and their books. */
import { once } from 'node:events'
import { createServer } from 'node:http'
import { HEYGEN_SCOPES } from '@vellora/records/accounts/heygen-key.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'
import express, { type Router } from 'express'
import { CLIENT_ID_DOCUMENT, type McpTool, toolAccountMap } from '../../../src/tool-accounts/accounts.ts'
import { HEYGEN_VAULT_NAME } from '../../../src/tool-accounts/heygen-key.ts'
import { signInFromTokenResponse, signInKey, signInText } from '../../../src/tool-accounts/stored-sign-in.ts'
import { createBooks, type Sale, takeFirst } from './books.ts'
import { canvaTools } from './canva.ts'
import { elevenlabsTools } from './elevenlabs.ts'
import type { MadeFile } from './goods.ts'
import { type HeygenKeyGrant, heygenApi } from './heygen.ts'
import { higgsfieldTools } from './higgsfield.ts'
import { mcpEndpoint } from './mcp-endpoint.ts'
import type { Fault, McpTools, Shop } from './shop.ts'
import { newSecret, signInServer } from './sign-in-server.ts'

export type PaidTools = Awaited<ReturnType<typeof startPaidTools>>

export type PaidToolsOptions = {
  /** How long a job takes. */
  readonly workMs?: number
  /** Sells filler bytes of the right content type, for runs that buy thousands of files and open none. */
  readonly filler?: boolean
}

/** In milliseconds since 1970. */
export type Span = { readonly from: number; readonly to: number }

/** A HeyGen key that every stand-in takes, for whoever tries the demo. */
export const DEMO_HEYGEN_KEY = 'demo'

const FILLER_BYTES = 32 * 1024
const TOOLS: Readonly<Record<McpTool, (shop: Shop) => McpTools>> = {
  higgsfield: higgsfieldTools,
  elevenlabs: elevenlabsTools,
  fal: () => ({}),
  recraft: () => ({}),
  runway: () => ({ whoami: () => ({ plan: 'Free' }) }),
  canva: canvaTools,
}
const MCP_TOOLS: readonly McpTool[] = ['higgsfield', 'elevenlabs', 'fal', 'recraft', 'runway', 'canva']

export async function startPaidTools({ workMs = 40, filler = false }: PaidToolsOptions = {}) {
  const app = express()
  const server = createServer(app)
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const address = `http://127.0.0.1:${Object(server.address()).port}`
  const environment = { VELLORA_PAID_TOOLS_URL: address }
  const accounts = toolAccountMap({ isPackaged: false, env: environment })
  const books = createBooks(workMs)
  const faults: { readonly call: string; readonly fault: Fault }[] = []
  const calls: string[] = []
  const files = fileStore(address, filler)
  const shop: Shop = {
    ...files,
    address,
    books,
    arrives(call) {
      calls.push(call)
      return takeFirst(faults, waiting => waiting.call === call)?.fault
    },
  }
  const everything: HeygenKeyGrant = { scopes: HEYGEN_SCOPES, expiresAt: null }
  const heygenKeys = new Map([[DEMO_HEYGEN_KEY, everything]])
  const signIns = signInServer(
    address,
    MCP_TOOLS.map(tool => accounts[tool]),
  )
  let isAwayUntil = 0

  server.on('connection', socket => Date.now() < isAwayUntil && socket.destroy())
  app.use(signIns.router, files.router, heygenApi(shop, heygenKeys))
  for (const tool of MCP_TOOLS) {
    const account = accounts[tool]
    const endpoint = mcpEndpoint(account.name, TOOLS[tool](shop), shop)
    app.post(new URL(account.mcpUrl).pathname, signIns.guard(account), express.json(), endpoint)
  }

  function heygenKey(grant: Partial<HeygenKeyGrant> = {}): string {
    const key = newSecret()
    heygenKeys.set(key, { ...everything, ...grant })
    return key
  }

  function storedSignIn(tool: McpTool): readonly [string, string] {
    const tokens = signInFromTokenResponse(signIns.grant(accounts[tool]), Date.now())
    const signIn = { ...tokens, clientId: CLIENT_ID_DOCUMENT, tokenEndpoint: `${address}/token` }
    return [signInKey(accounts[tool]), signInText(signIn)]
  }

  return {
    address,
    /** Points a run from source at this stand-in. */
    environment,
    accounts,
    /** The names of the calls so far, as `fail` takes them. */
    calls,
    sales: (): readonly Sale[] => [...books.sales],
    /** When it was making what was downloaded. */
    madeFiles: (): readonly Span[] => [...files.madeFiles],
    balance: (tool: CostTool) => books.balances[tool],
    /** Drains an account or tops it up. An order that the balance does not cover is refused. */
    setBalance(tool: CostTool, amount: number) {
      books.balances[tool] = amount
    },
    /** The next call of this name goes wrong: an MCP tool's name, "price" or one of HeyGen's routes. */
    fail: (call: string, fault: Fault) => void faults.push({ call, fault }),
    /** The calls that were still to go wrong don't. */
    recover: () => void faults.splice(0),
    /** The tool's next job ends without a result, and costs nothing. */
    spoilJob: (tool: CostTool, outcome: 'failed' | 'nsfw' = 'failed') =>
      void books.spoiled.push({ tool, outcome }),
    goAway(ms: number) {
      isAwayUntil = Date.now() + ms
      server.closeAllConnections()
    },
    heygenKey,
    /** The entries of a credential store that is signed in to every tool, anew at each call. */
    secrets: () =>
      new Map([
        ...MCP_TOOLS.map(storedSignIn),
        [HEYGEN_VAULT_NAME, JSON.stringify({ key: heygenKey(), expiresAt: null })],
      ]),
    /** The tool's access tokens run out early. They can be renewed. */
    expireTokens: (tool: McpTool) => signIns.expireTokens(accounts[tool]),
    /** The Member takes Vellora's access away at the tool. */
    withdraw(tool: McpTool | 'heygen') {
      if (tool === 'heygen') return heygenKeys.clear()
      signIns.expireTokens(accounts[tool])
      signIns.withdrawRefreshTokens(accounts[tool])
    },
    async stop() {
      server.closeAllConnections()
      await once(server.close(), 'close')
    },
  }
}

/** Where a press on the sign-in page at `address` leads the browser. */
export async function signInAnswer(address: string, press: 'allow' | 'deny' = 'allow'): Promise<URL> {
  const page = await (await fetch(address)).text()
  const link = new RegExp(`id="${press}" href="([^"]+)"`).exec(page)?.[1]
  if (link === undefined) throw new Error(`That is no sign-in page: ${page}`)
  return new URL(link)
}

/** Plays the person in the browser, and returns the page that they end on. */
export async function answerSignIn(address: string, press?: 'allow' | 'deny'): Promise<string> {
  return (await fetch(await signInAnswer(address, press))).text()
}

function fileStore(address: string, isFiller: boolean) {
  const offered = new Map<string, MadeFile>()
  const uploads = new Map<string, Buffer>()
  const addressOf = (id: string) => `${address}/files/${id}`
  const madeFiles: Span[] = []
  const router: Router = express.Router()
  router.get('/files/:id', async ({ params: { id } }, response) => {
    const file = offered.get(id)
    if (!file) return void response.sendStatus(404)
    const from = Date.now()
    const bytes = isFiller ? Buffer.from(id.padEnd(FILLER_BYTES, '.')) : await file.make()
    madeFiles.push({ from, to: Date.now() })
    response.type(file.type).send(bytes)
  })
  router.put(
    '/uploads/:id',
    express.raw({ type: 'image/*', limit: '50mb' }),
    ({ params, body }, response) => {
      if (Buffer.isBuffer(body)) uploads.set(params.id, body)
      response.sendStatus(Buffer.isBuffer(body) ? 200 : 415)
    },
  )

  function offer(id: string, file: MadeFile): string {
    offered.set(id, file)
    return addressOf(id)
  }

  return { router, uploads, addressOf, offer, madeFiles }
}
