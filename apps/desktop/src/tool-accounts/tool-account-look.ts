import { heygenKeyExpiry } from '@vellora/records/accounts/heygen-key.ts'
import {
  hasFreeWay,
  isAddonToolAccount,
  type ToolAccount,
  type ToolAccountFindings,
  type ToolAccountStatus,
  toolAccountStatus,
} from '@vellora/records/accounts/tool-accounts.ts'
import { isCostTool } from '@vellora/records/costs/cost-tools.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { CostOkError } from '../session/cost-ok-error.ts'
import type { McpTool, ToolAccountMap } from './accounts.ts'
import { loadHeygenKey } from './heygen-key.ts'
import { wasSignInRefused } from './mcp-errors.ts'
import { wasTurnedAway } from './sign-in-errors.ts'
import { currentSignIn, type SignInStore, wasRenewalFailure } from './sign-in-renewal.ts'
import { canBeRenewed, loadSignIn, SIGN_IN_MARGIN_MS, signInHasEnded } from './stored-sign-in.ts'
import type { ToolBalances } from './tool-balances.ts'
import { NO_PLANS, type ToolPlans } from './tool-plans.ts'

/** Fails only when the credential store cannot be read. */
export type ToolAccountLook = (tool: ToolAccount) => Promise<ToolAccountStatus>

export type ToolAccountLookDeps = {
  readonly store: SignInStore
  readonly accounts: ToolAccountMap
  readonly balances: ToolBalances
  readonly plans?: ToolPlans
  readonly now?: () => number
  /** How long a sign-in that cannot be renewed must still last. */
  readonly marginMs?: (tool: ToolAccount) => number
  readonly logger?: WarningLog
}

const NONE: ToolAccountFindings = { signIn: 'none' }
const ENDED: ToolAccountFindings = { signIn: 'ended' }
const USABLE: ToolAccountFindings = { signIn: 'usable' }

export function toolAccountLook(deps: ToolAccountLookDeps): ToolAccountLook {
  const { store, accounts, balances, plans = NO_PLANS, now = Date.now } = deps
  const logger = createWarnings(deps.logger)
  /** The secrets that their tools refused when last asked, which holds while a tool can't be reached. */
  const refused = new Map<ToolAccount, string>()

  async function unlessRefused(
    tool: ToolAccount,
    secret: string,
    ask: () => Promise<ToolAccountFindings>,
  ): Promise<ToolAccountFindings> {
    try {
      const findings = await ask()
      refused.delete(tool)
      return findings
    } catch (error) {
      if (needsSignIn(error)) refused.set(tool, secret)
      return refused.get(tool) === secret ? ENDED : USABLE
    }
  }

  async function lookAtHeygen(): Promise<ToolAccountFindings> {
    const stored = await loadHeygenKey(store)
    if (!stored) return NONE
    if (heygenKeyExpiry(stored.expiresAt, now()).state === 'ended') return ENDED
    const end = stored.expiresAt !== null && { keyExpiresAt: stored.expiresAt }
    const findings = await unlessRefused('heygen', stored.key, async () => {
      const plan = await plans.read('heygen')
      return usableWith(await balances.read('heygen'), plan)
    })
    return findings === ENDED ? ENDED : { ...findings, ...end }
  }

  async function lookAtSignIn(tool: McpTool): Promise<ToolAccountFindings> {
    const account = accounts[tool]
    const marginMs = deps.marginMs?.(tool) ?? SIGN_IN_MARGIN_MS
    let secret: string
    try {
      const signIn = await currentSignIn(account, store, { marginMs, now, logger })
      if (!signIn) return NONE
      secret = signIn.accessToken
      if (signInHasEnded(signIn, now(), marginMs) && !canBeRenewed(signIn)) return ENDED
    } catch (error) {
      if (!wasRenewalFailure(error)) throw error
      // The sign-in server is away, which says nothing against the sign-in.
      return (await loadSignIn(account, store)) ? USABLE : NONE
    }
    return unlessRefused(tool, secret, () => askAccount(tool))
  }

  async function askAccount(tool: McpTool): Promise<ToolAccountFindings> {
    try {
      const balance = isCostTool(tool) ? await balances.read(tool) : null
      return usableWith(balance, isAddonToolAccount(tool) ? await plans.read(tool) : undefined)
    } catch (error) {
      if (hasFreeWay(tool) && wasTurnedAway(error)) return { ...USABLE, closed: true }
      throw error
    }
  }

  return async tool => toolAccountStatus(await (tool === 'heygen' ? lookAtHeygen() : lookAtSignIn(tool)))
}

function usableWith(balance: number | null, plan: string | undefined): ToolAccountFindings {
  return { ...USABLE, ...(balance !== null && { balance }), ...(plan !== undefined && { plan }) }
}

function needsSignIn(error: unknown): boolean {
  return wasSignInRefused(error) || (error instanceof CostOkError && !error.retryable)
}
