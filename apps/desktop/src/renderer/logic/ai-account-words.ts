import {
  AI_SIGN_IN_ARGUMENTS,
  type AiAccountStatus,
  type AiAccountStatuses,
  makesPosts,
} from '@vellora/records/accounts/ai-account-status.ts'
import {
  AI_ACCOUNT_NAMES,
  AI_ACCOUNTS,
  AI_APP_NAMES,
  AI_EFFORTS,
  AI_MODELS,
  type AiAccount,
  type AiEffort,
  type ModelAndEffort,
} from '@vellora/records/accounts/ai-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import type { Tone } from '../kit/display/tone.ts'
import type { AccountFix } from './connections.ts'

export type AccountBadge = { readonly tone: Tone; readonly label: string }

/** A row of an account's sheet: `text`, then `command` as code, then `after`. The term is in English. */
export type AccountFact = {
  readonly term: string
  readonly text: string
  readonly command?: string
  readonly after?: string
}

export const accountFixLabels: Readonly<Record<AccountFix, string>> = {
  check_again: 'Check again',
  change_key: 'Change key',
  reconnect: 'Reconnect',
  sign_in: 'Sign in',
}

const BADGES: Readonly<Record<AiAccountStatus['state'], AccountBadge>> = {
  connected: { tone: 'published', label: 'Connected' },
  signed_out: { tone: 'neutral', label: 'Not signed in' },
  not_installed: { tone: 'neutral', label: 'Not installed' },
  not_allowed: { tone: 'failed', label: 'Not allowed' },
  could_not_check: { tone: 'neutral', label: 'Could not check' },
}

const EFFORT_WORDS: Readonly<Record<string, string>> = {
  low: 'Low',
  medium: 'Medium',
  high: 'High',
  xhigh: 'Extra',
  max: 'Max',
}

const UNNAMED_SIGN_IN: Readonly<Record<AiAccount, string>> = {
  claude: 'Your Claude subscription',
  codex: 'Your ChatGPT account',
}

/** The kept default while it is connected; else another connected account that can make Posts. */
export function defaultAiAccount(kept: AiAccount, statuses: AiAccountStatuses): AiAccount {
  return [kept, ...AI_ACCOUNTS].find(account => makesPosts(account, statuses[account])) ?? kept
}

export function aiAccountBadge(account: AiAccount, status: AiAccountStatus, waiting: boolean): AccountBadge {
  if (waiting && canSignIn(status)) return { tone: 'waiting', label: t('Signing in…') }
  if (status.state === 'connected' && !makesPosts(account, status)) {
    return { tone: 'neutral', label: t('Makes no Posts yet') }
  }
  const { tone, label } = BADGES[status.state]
  return { tone, label: t(label) }
}

export function canSignIn({ state }: AiAccountStatus): boolean {
  return state !== 'connected' && state !== 'not_installed'
}

export function effortChoices(account: AiAccount): readonly AiEffort[] {
  return AI_EFFORTS[account].map(({ id }) => ({ id, name: t(EFFORT_WORDS[id] ?? '') }))
}

export function describeModelAndEffort(account: AiAccount, { model, effort }: ModelAndEffort): string {
  const modelName = AI_MODELS[account].find(({ id }) => id === model)?.name ?? model
  const effortName = effortChoices(account).find(({ id }) => id === effort)?.name ?? effort
  return `${modelName} · ${effortName}`
}

export function aiAccountFacts(
  account: AiAccount,
  status: AiAccountStatus,
  waiting: boolean,
): readonly AccountFact[] {
  const app = AI_APP_NAMES[account]
  const command = [account, ...AI_SIGN_IN_ARGUMENTS[account]].join(' ')
  if (waiting && canSignIn(status)) {
    return [
      { term: 'Status', text: t('Finish signing in in the terminal, then press Check again') },
      { term: 'How', text: t('A terminal was opened running'), command },
    ]
  }
  const howToSignIn = {
    term: 'How',
    text: t('Sign in opens a terminal running'),
    command,
    after: t('. Vellora never sees your password or tokens.'),
  }
  switch (status.state) {
    case 'connected':
      return [
        { term: 'Signed in as', text: signedInWords(status) || t(UNNAMED_SIGN_IN[account]) },
        { term: 'App', text: t('{app} installed on this computer', { app }) },
      ]
    case 'signed_out':
      return [{ term: 'Status', text: t('Not signed in on this computer') }, howToSignIn]
    case 'not_installed':
      return [
        { term: 'Status', text: t('{app} is not installed on this computer', { app }) },
        { term: 'How', text: t('Install {app}, then press Check again.', { app }) },
      ]
    case 'not_allowed':
      return [{ term: 'Status', text: status.reason }, howToSignIn]
    case 'could_not_check':
      return [
        { term: 'Status', text: status.reason },
        {
          term: 'App',
          text: t('{name} could not be asked just now. Press Check again.', {
            name: AI_ACCOUNT_NAMES[account],
          }),
        },
      ]
  }
}

/** The status line of an account in the first run. `waiting`: its sign-in is open in a terminal. */
export function aiAccountChoiceLine(
  account: AiAccount,
  status: AiAccountStatus,
  waiting: boolean,
): { readonly tone: 'ok' | 'wait' | 'bad'; readonly words: string } {
  const app = AI_APP_NAMES[account]
  if (waiting && canSignIn(status)) {
    return { tone: 'wait', words: t('Finish signing in in the terminal that opened…') }
  }
  switch (status.state) {
    case 'connected': {
      const who = signedInWords(status)
      const tone = makesPosts(account, status) ? 'ok' : 'wait'
      return { tone, words: who ? t('Connected · signed in as {who}', { who }) : t('Connected') }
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

function signedInWords({ signedInAs, plan }: Extract<AiAccountStatus, { state: 'connected' }>): string {
  return [signedInAs, plan && t('{plan} plan', { plan })].filter(Boolean).join(' · ')
}
