import type { AiAccountStatus, AiAccountStatuses } from '@vellora/records/accounts/ai-account-status.ts'
import {
  AI_ACCOUNTS,
  type AiAccount,
  type AiDefaults,
  defaultAiDefaults,
  parseAiDefaults,
} from '@vellora/records/accounts/ai-accounts.ts'
import type {
  AccountsReport,
  ReportedAiAccount,
  ReportedToolAccount,
} from '@vellora/records/accounts/computers.ts'
import {
  isAddonToolAccount,
  isKeyToolAccount,
  TOOL_ACCOUNTS,
  type ToolAccount,
  type ToolAccountStatus,
} from '@vellora/records/accounts/tool-accounts.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { JsonFile } from '../files/json-file.ts'
import { describeFailure } from '../session/describe-failure.ts'

export type AccountsReportDeps = {
  readonly detect: (account: AiAccount) => Promise<AiAccountStatus>
  readonly defaults: Pick<JsonFile, 'read'>
  /** Must ask no outside service for a balance or a plan: it runs every minute. Without it no tool is reported. */
  readonly lookAtTool?: (tool: ToolAccount) => Promise<ToolAccountStatus>
  readonly logger?: WarningLog
  readonly now?: () => number
  readonly lookEveryMs?: number
}

const LOOK_KEPT_MS = 5 * 60_000
/** A credential store may wait for its password for hours. Without a heartbeat the Computer would count as offline. */
const TOOLS_ANSWER_WITHIN_MS = 20_000

/** The accounts part of the heartbeat. No e-mail address or plan leaves this Computer. */
export function accountsReport(deps: AccountsReportDeps): () => Promise<AccountsReport> {
  const { now = Date.now, lookEveryMs = LOOK_KEPT_MS } = deps
  const { warn } = createWarnings(deps.logger)
  let detection: Promise<AiAccountStatuses> | undefined
  /** Not set while a detection is under way. */
  let detectedAt: number | undefined
  const looksUnderWay = new Map<ToolAccount, Promise<ReportedToolAccount | undefined>>()

  function statuses(): Promise<AiAccountStatuses> {
    const isOld = detectedAt !== undefined && Math.abs(now() - detectedAt) >= lookEveryMs
    if (!detection || isOld) detection = detectBoth()
    return detection
  }

  async function detectBoth(): Promise<AiAccountStatuses> {
    detectedAt = undefined
    const [claude, codex] = await Promise.all([detect('claude'), detect('codex')])
    detectedAt = now()
    return { claude, codex }
  }

  async function detect(account: AiAccount): Promise<AiAccountStatus> {
    try {
      return await deps.detect(account)
    } catch (error) {
      const reason = describeFailure(error)
      warn(`Could not look at ${account} for the heartbeat: ${reason}`)
      return { state: 'could_not_check', reason }
    }
  }

  async function choices(): Promise<AiDefaults> {
    try {
      return parseAiDefaults(await deps.defaults.read(warn))
    } catch (error) {
      warn(`Could not read the AI Account defaults for the heartbeat: ${describeFailure(error)}`)
      return defaultAiDefaults()
    }
  }

  async function toolItem(tool: ToolAccount): Promise<ReportedToolAccount | undefined> {
    try {
      const status = await deps.lookAtTool?.(tool)
      return status && reportedTool(tool, status)
    } catch (error) {
      warn(`Could not look at the ${tool} account for the heartbeat: ${describeFailure(error)}`)
      return undefined
    }
  }

  /** A tool that has not answered in time is left out, and not asked again before it has. */
  async function toolItems(): Promise<readonly ReportedToolAccount[]> {
    const late = Promise.withResolvers<undefined>()
    const timer = setTimeout(late.resolve, TOOLS_ANSWER_WITHIN_MS)
    const items = TOOL_ACCOUNTS.map(tool => {
      const look = looksUnderWay.get(tool) ?? toolItem(tool).finally(() => looksUnderWay.delete(tool))
      looksUnderWay.set(tool, look)
      return Promise.race([look, late.promise])
    })
    const found = await Promise.all(items)
    clearTimeout(timer)
    return found.filter(item => item !== undefined)
  }

  return async () => {
    const defaults = await choices()
    const found = await statuses()
    return {
      ai: AI_ACCOUNTS.map(account => reportedAi(account, found[account], defaults)),
      tools: await toolItems(),
    }
  }
}

function reportedAi(account: AiAccount, status: AiAccountStatus, defaults: AiDefaults): ReportedAiAccount {
  return {
    account,
    state: status.state,
    ...(status.state === 'not_allowed' && { reason: status.reason }),
    default: defaults.account === account,
    ...defaults.choices[account],
  }
}

function reportedTool(tool: ToolAccount, status: ToolAccountStatus): ReportedToolAccount | undefined {
  const { state } = status
  if (state === 'closed' || state === 'could_not_check') return undefined
  if (state === 'signed_out' && isAddonToolAccount(tool)) return undefined
  const keyExpiresAt = isKeyToolAccount(tool) && state === 'connected' && status.keyExpiresAt
  return { tool, state, ...(keyExpiresAt && { keyExpiresAt }) }
}
