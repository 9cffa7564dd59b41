/*
 * Turns what is known of the Tool Accounts into the standings of their Add-ons. The order of the
 * checks decides: an account that works stands as ready even during a new sign-in, and a running
 * sign-in hides an earlier closing. An account with nothing to tell gets no key at all.
 */
import {
  ADDON_TOOL_ACCOUNTS,
  TOOL_ACCOUNT_NAMES,
  TOOL_ACCOUNTS,
  type ToolAccount,
  type ToolAccountStatus,
} from '../accounts/tool-accounts.ts'
import { isOneOf } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import type { AddonStanding, AddonStandings } from './addons-page.ts'
import { stepsNeedingPaidPlan } from './tool-plan.ts'

/** How the Add-ons of the Tool Accounts stand, by the accounts' ids. */
export function standingsFromToolAccounts(
  statuses: Readonly<Partial<Record<ToolAccount, ToolAccountStatus>>>,
  signingIn: readonly ToolAccount[],
): AddonStandings {
  // flatMap lets an account without a standing give no pair, so its key is missing and not set to
  // undefined.
  return Object.fromEntries(
    TOOL_ACCOUNTS.flatMap(account => {
      const standing = standingOfAccount(account, statuses[account], signingIn.includes(account))
      return standing ? [[account, standing] as const] : []
    }),
  )
}

function standingOfAccount(
  account: ToolAccount,
  status: ToolAccountStatus | undefined,
  isSigningIn: boolean,
): AddonStanding | undefined {
  if (status?.state === 'out_of_credits') return { state: 'ready' }
  if (status?.state === 'connected') {
    // A connected account can still lack steps: Runway on a free plan gives voice,
    // music_and_sound, video_clips and editing. An unknown plan blocks nothing.
    const blocked = isOneOf(ADDON_TOOL_ACCOUNTS, account) ? stepsNeedingPaidPlan(account, status.plan) : []
    return blocked.length > 0 ? { state: 'ready', blocked } : { state: 'ready' }
  }
  if (isSigningIn) {
    const label = t('Waiting for {toolName} in your browser', { toolName: TOOL_ACCOUNT_NAMES[account] })
    return { state: 'working', label, fraction: null }
  }
  return status?.state === 'closed' ? { state: 'none', closed: true } : undefined
}
