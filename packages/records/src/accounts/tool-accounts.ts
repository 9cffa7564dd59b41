import { isOneOf, jsonText, type ReadResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { COST_TOOL_NAMES, SIGNED_IN_COST_TOOLS } from '../costs/cost-tools.ts'

/** The Tool Accounts that belong to Add-ons. */
export const ADDON_TOOL_ACCOUNTS = ['fal', 'recraft', 'runway', 'canva', 'heygen'] as const

/** The Member's own accounts at outside paid tools, in the order of every list of them. */
export const TOOL_ACCOUNTS = [...SIGNED_IN_COST_TOOLS, ...ADDON_TOOL_ACCOUNTS] as const
export type ToolAccount = (typeof TOOL_ACCOUNTS)[number]

export const TOOL_ACCOUNT_NAMES: Readonly<Record<ToolAccount, string>> = {
  ...COST_TOOL_NAMES,
  fal: 'fal',
  recraft: 'Recraft',
  runway: 'Runway',
  canva: 'Canva',
}

/** How a Tool Account stands on this Computer. */
export type ToolAccountStatus =
  | {
      readonly state: 'connected'
      readonly balance?: number
      readonly plan?: string
      readonly keyExpiresAt?: string
    }
  | { readonly state: 'signed_out' | 'sign_in_ended' | 'out_of_credits' | 'closed' }
  | { readonly state: 'could_not_check'; readonly reason: string }

/** What the readers of the sign-in, the balance and the plan found. */
export type ToolAccountFindings = {
  readonly signIn: 'none' | 'ended' | 'usable'
  readonly balance?: number
  readonly plan?: string
  /** Whether the tool turned Vellora away. */
  readonly closed?: boolean
  readonly keyExpiresAt?: string
}

export function isAddonToolAccount(tool: ToolAccount): boolean {
  return isOneOf(ADDON_TOOL_ACCOUNTS, tool)
}

/** Whether the account is added with a pasted key in place of a sign-in. */
export function isKeyToolAccount(tool: ToolAccount): boolean {
  return tool === 'heygen'
}

/** Whether the tool's steps can be made without it. */
export function hasFreeWay(tool: ToolAccount): boolean {
  return tool === 'canva'
}

export function parseToolAccount(value: unknown): ReadResult<ToolAccount> {
  if (isOneOf(TOOL_ACCOUNTS, value)) return { ok: true, value }
  return unreadable(
    t('{given} is not a Tool Account. The Tool Accounts are {known}.', {
      given: jsonText(value),
      known: TOOL_ACCOUNTS.join(', '),
    }),
  )
}

export function toolAccountStatus(found: ToolAccountFindings): ToolAccountStatus {
  const { signIn, balance, plan, closed, keyExpiresAt } = found
  if (closed) return { state: 'closed' }
  if (signIn === 'none') return { state: 'signed_out' }
  if (signIn === 'ended') return { state: 'sign_in_ended' }
  if (balance !== undefined && balance <= 0) return { state: 'out_of_credits' }
  return {
    state: 'connected',
    ...(balance !== undefined && { balance }),
    ...(plan !== undefined && { plan }),
    ...(keyExpiresAt !== undefined && { keyExpiresAt }),
  }
}

/** A clause without its full stop. */
export function closedToVelloraWords(toolName: string): string {
  return t("{toolName} isn't letting Vellora in right now", { toolName })
}

export function freeWayWords(toolName: string): string {
  return t('Steps that would use {toolName} are made the free Built-in way, and your Posts carry on.', {
    toolName,
  })
}
