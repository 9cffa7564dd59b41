import { readHeygenAccount } from '@vellora/records/accounts/heygen-key.ts'
import { hasFreeWay, TOOL_ACCOUNT_NAMES, type ToolAccount } from '@vellora/records/accounts/tool-accounts.ts'
import { readCanvaPlan, readRunwayPlan, type ToolPlan } from '@vellora/records/addons/tool-plan.ts'
import { isRecord } from '@vellora/records/core/parsed.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { ToolAccountMap } from './accounts.ts'
import { askTool } from './ask-tool.ts'
import { heygenClient } from './heygen-client.ts'
import { loadHeygenKey } from './heygen-key.ts'
import { wasSignInRefused } from './mcp-errors.ts'
import { wasTurnedAway } from './sign-in-errors.ts'
import { currentSignIn, type SignInStore, signInTokens } from './sign-in-renewal.ts'

/** Fails only when the tool refused the sign-in or key, or when Canva turned Vellora away. */
export type ToolPlans = { readonly read: (tool: ToolAccount) => Promise<ToolPlan | undefined> }

export type ToolPlansDeps = {
  readonly store: SignInStore
  readonly accounts: Pick<ToolAccountMap, 'runway' | 'canva' | 'heygen'>
  readonly timeoutMs?: number
  readonly logger?: WarningLog
}

export const NO_PLANS: ToolPlans = { read: async () => undefined }

const PLAN_TIMEOUT_MS = 10_000
const PLAN_CALLS = {
  runway: { call: 'whoami', readPlan: readRunwayPlan },
  canva: { call: 'get-logged-in-account-details', readPlan: readCanvaPlan },
} as const

export function toolPlans({
  store,
  accounts,
  timeoutMs = PLAN_TIMEOUT_MS,
  logger,
}: ToolPlansDeps): ToolPlans {
  const { warn } = createWarnings(logger)
  const logged = new Set<string>()

  /** The look runs each time the window gets the focus, and would fill the log with one line. */
  function warnOnce(line: string) {
    if (!logged.has(line)) warn(line)
    logged.add(line)
  }

  async function heygenPlan(): Promise<ToolPlan | undefined> {
    const stored = await loadHeygenKey(store)
    if (!stored) return undefined
    const client = heygenClient({ key: stored.key, baseUrl: accounts.heygen.apiUrl, timeoutMs })
    const { plan } = readHeygenAccount(await client.me())
    if (!plan) warnOnce("HeyGen's users/me did not say which plan the account is on.")
    return plan
  }

  async function mcpPlan(tool: keyof typeof PLAN_CALLS): Promise<ToolPlan | undefined> {
    const account = accounts[tool]
    const { call, readPlan } = PLAN_CALLS[tool]
    const signIn = await currentSignIn(account, store)
    if (!signIn) return undefined
    const answer = await askTool(account, signInTokens(account, store, signIn), call, timeoutMs)
    const plan = readPlan(answer)
    if (!plan) {
      warnOnce(
        `${account.name}'s ${call} did not say which plan the account is on. It answered with: ${shapeOf(answer)}.`,
      )
    }
    return plan
  }

  return {
    async read(tool) {
      try {
        if (tool === 'heygen') return await heygenPlan()
        return tool === 'runway' || tool === 'canva' ? await mcpPlan(tool) : undefined
      } catch (error) {
        if (wasSignInRefused(error) || (hasFreeWay(tool) && wasTurnedAway(error))) throw error
        warnOnce(`${TOOL_ACCOUNT_NAMES[tool]}'s plan could not be read: ${describeFailure(error)}`)
        return undefined
      }
    },
  }
}

/** Keys only: the values are the person's own. */
function shapeOf(answer: unknown): string {
  return isRecord(answer) ? Object.keys(answer).join(', ') || 'nothing' : typeof answer
}
