/*
 * Turns the states of AI and Tool Accounts into a status bar and chips. The bar first gathers the
 * accounts that count, then the needs: AI accounts that are not allowed or missing, and tools with
 * a failed sign-in, an expiring key or no credits. Needs win over the all-set message, and an
 * untouched setup gives no bar. The chips have their own, simpler path from a state to words.
 */
import { type AiAccountStatuses, hasAiForPosts } from '@vellora/records/accounts/ai-account-status.ts'
import {
  AI_ACCOUNT_NAMES,
  AI_ACCOUNTS,
  AI_APP_NAMES,
  type AiAccount,
  whyStepsAreOff,
} from '@vellora/records/accounts/ai-accounts.ts'
import type { AccountsReport, ReportedToolAccount } from '@vellora/records/accounts/computers.ts'
import {
  HEYGEN_BILLING_PAGE,
  heygenExpiryWarning,
  heygenKeyExpiry,
} from '@vellora/records/accounts/heygen-key.ts'
import {
  hasFreeWay,
  isAddonToolAccount,
  isKeyToolAccount,
  TOOL_ACCOUNT_NAMES,
  TOOL_ACCOUNTS,
  type ToolAccount,
  type ToolAccountStatus,
} from '@vellora/records/accounts/tool-accounts.ts'
import { t } from '@vellora/records/core/words.ts'

export type AccountFix = 'sign_in' | 'change_key' | 'reconnect' | 'check_again'

/**
 * The text tells the person what to do and fix names the matching action, so the two have to
 * change together.
 */
export type AccountNeed = {
  readonly account:
    | { readonly kind: 'ai'; readonly account: AiAccount }
    | { readonly kind: 'tool'; readonly tool: ToolAccount }
  readonly name: string
  readonly text: string
  readonly fix: AccountFix
}

export type AccountsStatusBarWords =
  | { readonly kind: 'needs'; readonly headline: string; readonly needs: readonly AccountNeed[] }
  | { readonly kind: 'all_set'; readonly headline: string; readonly detail: string }

const CHAT_CHIPS = {
  ready: { words: '{name} · signed in', tone: 'ok' },
  signed_out: { words: '{name} · signed out', tone: 'off' },
  missing: { words: '{name} · not found', tone: 'off' },
  not_allowed: { words: '{name} · not allowed', tone: 'off' },
} as const

/**
 * Partial on purpose: a state without an entry makes computerToolChips show the plain tool name.
 */
const TROUBLE_CHIPS: Readonly<Partial<Record<ReportedToolAccount['state'], string>>> = {
  out_of_credits: '{name} · out of credits',
  sign_in_ended: '{name} · sign-in ended',
}

/** `undefined` while nothing is connected and nothing needs a fix. */
export function accountsStatusBar(
  ai?: AiAccountStatuses,
  tools?: Readonly<Record<ToolAccount, ToolAccountStatus>>,
  now = Date.now(),
): AccountsStatusBarWords | undefined {
  // These accounts are the total in "3 of 5 accounts connected". An add-on that is signed out or
  // closed is left out, so not using it doesn't make the setup look incomplete.
  const counted = [
    ...(ai ? AI_ACCOUNTS.map(account => ai[account]) : []),
    ...(tools
      ? TOOL_ACCOUNTS.filter(tool => !isUnusedAddon(tool, tools[tool])).map(tool => tools[tool])
      : []),
  ]
  const connected = counted.filter(({ state }) => state === 'connected').length
  // A connected tool is enough to count as having begun, which lets aiNeeds ask for the missing AI
  // account. Tools are checked without the add-on filter, but signed-out and closed ones raise no
  // need.
  const needs = [
    ...(ai ? aiNeeds(ai, connected > 0) : []),
    ...(tools ? TOOL_ACCOUNTS.flatMap(tool => toolNeeds(tool, tools[tool], now)) : []),
  ]
  if (needs.length > 0) {
    const count = needs.length
    const headline = count === 1 ? t('One account needs you.') : t('{count} accounts need you.', { count })
    return { kind: 'needs', headline, needs }
  }
  // Reached without needs, so zero connected means nobody has started, and "All set" would be
  // untrue.
  if (connected === 0) return undefined
  return {
    kind: 'all_set',
    headline: t('All set.'),
    detail: t('{connected} of {accounts} accounts connected.', { connected, accounts: counted.length }),
  }
}

export function aiAccountChip(
  account: AiAccount,
  state: keyof typeof CHAT_CHIPS | 'unknown',
): { readonly text: string; readonly tone: 'ok' | 'off' | 'quiet' } {
  const name = AI_ACCOUNT_NAMES[account]
  // CHAT_CHIPS has no entry for this state, so it must be handled before the lookup.
  if (state === 'unknown') return { text: name, tone: 'quiet' }
  const { words, tone } = CHAT_CHIPS[state]
  return { text: t(words, { name }), tone }
}

/** The Tool Accounts that a Computer reported; `none` shows when there is no chip. */
export function computerToolChips(accounts: AccountsReport | null): {
  readonly chips: readonly string[]
  readonly none: string
} {
  // No report and a report with both lists empty read the same. A report whose tools are merely
  // signed out goes on to "None yet" instead.
  if (!accounts || accounts.ai.length + accounts.tools.length === 0) {
    return { chips: [], none: t('Not reported yet') }
  }
  // Walking TOOL_ACCOUNTS keeps the chips in one order, whatever order the computer reported them
  // in.
  const chips = TOOL_ACCOUNTS.flatMap(tool => {
    const state = accounts.tools.find(reported => reported.tool === tool)?.state
    if (!state || state === 'signed_out') return []
    const name = TOOL_ACCOUNT_NAMES[tool]
    const trouble = TROUBLE_CHIPS[state]
    return trouble ? t(trouble, { name }) : name
  })
  return { chips, none: t('None yet') }
}

/** Whoever has begun to connect accounts is told of the one without which no Post is made. */
function aiNeeds(statuses: AiAccountStatuses, hasBegun: boolean): AccountNeed[] {
  const notAllowed = notAllowedNeeds(statuses)
  // Accounts that are not allowed take precedence over the general request to connect Claude. With
  // Codex connected and Claude signed out, something has begun but no AI can make Posts, so the
  // Claude need is returned.
  if (notAllowed.length > 0 || !hasBegun || hasAiForPosts(statuses)) return notAllowed
  const name = AI_ACCOUNT_NAMES.claude
  const text = t('Posts are made on {name}, which is not connected on this computer yet.', { name })
  return [{ account: { kind: 'ai', account: 'claude' }, name, text, fix: 'sign_in' }]
}

/**
 * An account whose steps are switched off is skipped, since signing in again would not get Posts
 * made with it.
 */
function notAllowedNeeds(statuses: AiAccountStatuses): AccountNeed[] {
  return AI_ACCOUNTS.filter(
    account => statuses[account].state === 'not_allowed' && !whyStepsAreOff(account),
  ).map(account => {
    const name = AI_ACCOUNT_NAMES[account]
    const text = t(
      '{app} is signed in with something other than your {name} plan, so Vellora will not make Posts with it.',
      { app: AI_APP_NAMES[account], name },
    )
    return { account: { kind: 'ai', account }, name, text, fix: 'sign_in' }
  })
}

/**
 * Returns one need or an empty list, so the caller can flatten the results without checking for
 * gaps.
 */
function toolNeeds(tool: ToolAccount, status: ToolAccountStatus, now: number): AccountNeed[] {
  const name = TOOL_ACCOUNT_NAMES[tool]
  const need = (fix: AccountFix, text: string): AccountNeed[] => [
    { account: { kind: 'tool', tool }, name, text, fix },
  ]
  // Tools with a key are told to replace it, the others to sign in again; the flag picks both the
  // fix and the words.
  const hasKey = isKeyToolAccount(tool)
  switch (status.state) {
    case 'sign_in_ended':
      if (hasKey)
        return need(
          'change_key',
          t('Your {name} key stopped working, so Posts that use it wait until you add a new one.', { name }),
        )
      return need(
        'reconnect',
        hasFreeWay(tool)
          ? t(
              'Your {name} sign-in expired, so steps that use it are made the free Built-in way until you reconnect.',
              { name },
            )
          : t('Your {name} sign-in expired, so Posts that use it wait until you reconnect.', { name }),
      )
    case 'connected': {
      // A connected tool raises a need only if it uses a key and that key expires soon. A missing
      // expiry is passed on as null.
      const { state, days } = heygenKeyExpiry(status.keyExpiresAt ?? null, now)
      return hasKey && state === 'soon' ? need('change_key', heygenExpiryWarning(days)) : []
    }
    case 'out_of_credits':
      return need(
        'check_again',
        hasKey
          ? t('Your {name} API balance is empty. Add to it at {address}, then check again.', {
              name,
              address: HEYGEN_BILLING_PAGE.replace('https://', ''),
            })
          : t('Your {name} account is out of credits. Top it up, then check again.', { name }),
      )
    default:
      return []
  }
}

function isUnusedAddon(tool: ToolAccount, { state }: ToolAccountStatus): boolean {
  return isAddonToolAccount(tool) && (state === 'signed_out' || state === 'closed')
}
