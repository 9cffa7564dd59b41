import type { AccountsReport, ReportedToolAccount } from '@vellora/records/accounts/computers.ts'
import { TOOL_ACCOUNT_NAMES, TOOL_ACCOUNTS } from '@vellora/records/accounts/tool-accounts.ts'
import { t } from '@vellora/records/core/words.ts'

const TROUBLE_CHIPS: Readonly<Partial<Record<ReportedToolAccount['state'], string>>> = {
  out_of_credits: '{name} · out of credits',
  sign_in_ended: '{name} · sign-in ended',
}

/** The Tool Accounts that a Computer reported; `none` shows when there is no chip. */
export function computerToolChips(accounts: AccountsReport | null): {
  readonly chips: readonly string[]
  readonly none: string
} {
  if (!accounts || accounts.ai.length + accounts.tools.length === 0) {
    return { chips: [], none: t('Not reported yet') }
  }
  const chips = TOOL_ACCOUNTS.flatMap(tool => {
    const state = accounts.tools.find(reported => reported.tool === tool)?.state
    if (!state || state === 'signed_out') return []
    const name = TOOL_ACCOUNT_NAMES[tool]
    const trouble = TROUBLE_CHIPS[state]
    return trouble ? t(trouble, { name }) : name
  })
  return { chips, none: t('None yet') }
}
