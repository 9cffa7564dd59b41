import type { AiAccountStatus } from '@vellora/records/accounts/ai-account-status.ts'
import { AI_APP_NAMES, type AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { t } from '@vellora/records/core/words.ts'

/** The status line of an account in the first run. `waiting`: its sign-in is open in a terminal. */
export function aiAccountChoiceLine(
  account: AiAccount,
  status: AiAccountStatus,
  waiting: boolean,
): { readonly tone: 'ok' | 'wait' | 'bad'; readonly words: string } {
  const app = AI_APP_NAMES[account]
  if (waiting && status.state !== 'connected' && status.state !== 'not_installed') {
    return { tone: 'wait', words: t('Finish signing in in the terminal that opened…') }
  }
  switch (status.state) {
    case 'connected': {
      const { signedInAs, plan } = status
      const who = [signedInAs, plan && t('{plan} plan', { plan })].filter(Boolean).join(' · ')
      return { tone: 'ok', words: who ? t('Connected · signed in as {who}', { who }) : t('Connected') }
    }
    case 'signed_out':
      return { tone: 'ok', words: t('Found {app}, not signed in', { app }) }
    case 'not_installed':
      return { tone: 'bad', words: t("{app} isn't installed on this computer", { app }) }
    case 'not_allowed':
    case 'could_not_check':
      return { tone: 'bad', words: status.reason }
  }
}
