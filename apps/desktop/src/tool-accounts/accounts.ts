import { TOOL_ACCOUNT_NAMES, type ToolAccount } from '@vellora/records/accounts/tool-accounts.ts'
import { SITE_ADDRESS } from '@vellora/records/help/site.ts'
import { THIS_COMPUTER } from '../session/online-address.ts'
import { SIGN_IN_MARGIN_MS } from './stored-sign-in.ts'

/** The Tool Accounts that are signed in to and reached over MCP. */
export type McpTool = Exclude<ToolAccount, 'heygen'>

/** An outside tool that is reached over MCP with the Member's own account. */
export type ToolAccountRecord = {
  readonly id: ToolAccount
  /** The name in every sentence about it. */
  readonly name: string
  readonly mcpUrl: string
  /** The address that Vellora names itself by; without it, Vellora registers at every sign-in. */
  readonly clientId?: string
  readonly scopes: readonly string[]
}

/** Every Tool Account, at the address that this process uses for it. */
export type ToolAccountMap = Readonly<Record<McpTool, ToolAccountRecord>> & {
  readonly heygen: typeof HEYGEN & { readonly apiUrl: string }
}

type Run = { readonly isPackaged: boolean; readonly env: Readonly<Record<string, string | undefined>> }

/** Where the product's site serves Vellora's client-id metadata document. */
export const CLIENT_ID_DOCUMENT = `${SITE_ADDRESS}/oauth/client.json`

// The addresses are settings of the build.
export const HIGGSFIELD = record('higgsfield', 'https://mcp.higgsfield.ai/mcp')
export const ELEVENLABS = record('elevenlabs', 'https://api.elevenlabs.io/v1/mcp', {
  clientId: CLIENT_ID_DOCUMENT,
  scopes: ['text_to_speech', 'flows'],
})
// Without offline_access, fal gives no refresh token.
export const FAL = record('fal', 'https://mcp.fal.ai/mcp-relay', { scopes: ['openid', 'offline_access'] })
export const RECRAFT = record('recraft', 'https://mcp.recraft.ai/mcp')
export const RUNWAY = record('runway', 'https://mcp.runwayml.com/mcp', { scopes: ['api:read_write'] })
export const CANVA = record('canva', 'https://mcp.canva.com/mcp', {
  clientId: CLIENT_ID_DOCUMENT,
  scopes: [
    'profile:read',
    'brandtemplate:meta:read',
    'brandtemplate:content:read',
    'design:meta:read',
    'design:content:read',
    'design:content:write',
  ],
})
export const HEYGEN = { id: 'heygen', name: TOOL_ACCOUNT_NAMES.heygen } as const
export const HEYGEN_API_URL = 'https://api.heygen.com'

export const ADDON_ACCOUNTS = { fal: FAL, recraft: RECRAFT, runway: RUNWAY, canva: CANVA } as const

/** The longest that a paid step waits for its job. */
const LONGEST_PAID_WAIT_MS: Readonly<Partial<Record<ToolAccount, number>>> = {
  elevenlabs: 600_000,
  higgsfield: 1_200_000,
}
const SLACK_MS = 60_000

/** A run from source can point every tool at one server on this computer, which serves each under its id. */
export function toolAccountMap(run: Run): ToolAccountMap {
  const standIn = localOverride(run, 'VELLORA_PAID_TOOLS_URL')
  const here = (account: ToolAccountRecord): ToolAccountRecord =>
    standIn
      ? { ...account, mcpUrl: `${standIn.origin}/${account.id}${new URL(account.mcpUrl).pathname}` }
      : account
  const { fal, recraft, runway, canva } = ADDON_ACCOUNTS
  return {
    higgsfield: higgsfieldAccount(run, here(HIGGSFIELD)),
    elevenlabs: here(ELEVENLABS),
    fal: here(fal),
    recraft: here(recraft),
    runway: here(runway),
    canva: here(canva),
    heygen: { ...HEYGEN, apiUrl: standIn?.origin ?? HEYGEN_API_URL },
  }
}

/** A run from source can point Higgsfield alone at an MCP address on this computer. */
export function higgsfieldAccount(run: Run, usual = HIGGSFIELD): ToolAccountRecord {
  const address = localOverride(run, 'VELLORA_HIGGSFIELD_MCP_URL')
  return address ? { ...usual, mcpUrl: address.href } : usual
}

/** How long a sign-in must still last, so that a Post is not carried on only to pause again at its paid step. */
export function paidStepSignInMarginMs(tool: ToolAccount): number {
  const longestMs = LONGEST_PAID_WAIT_MS[tool]
  return Math.max(longestMs === undefined ? 0 : longestMs + SLACK_MS, SIGN_IN_MARGIN_MS)
}

function record(
  id: McpTool,
  mcpUrl: string,
  signIn: Partial<Pick<ToolAccountRecord, 'clientId' | 'scopes'>> = {},
): ToolAccountRecord {
  return { id, name: TOOL_ACCOUNT_NAMES[id], mcpUrl, scopes: [], ...signIn }
}

function localOverride({ isPackaged, env }: Run, variable: string): URL | undefined {
  const address = isPackaged ? null : URL.parse(env[variable] ?? '')
  const isLocal = address && /^https?:$/.test(address.protocol) && THIS_COMPUTER.includes(address.hostname)
  return isLocal ? address : undefined
}
