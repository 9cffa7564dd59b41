/*
 * Turns what the two command-line tools print about their sign-in into a common status, and holds
 * the arguments for asking and for signing in. readAiAccountStatus picks the reader by account:
 * Claude's answer is parsed as JSON, Codex's is searched for phrases. Both readers build their
 * reasons as getters, so the wording is made by `t` on access and not when the status is made.
 * makesPosts and hasAiForPosts then combine a status with whether steps are switched off for the
 * account.
 */
import { capitalised } from '../core/capitalised.ts'
import { ownValue } from '../core/own-value.ts'
import { fieldsOf, filledText, parsedJson } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { AI_ACCOUNTS, type AiAccount, type AiDefaults, whyStepsAreOff } from './ai-accounts.ts'

/** What an account's command-line tool says about its sign-in. A `reason` is worded when it is read, for its reader. */
export type AiAccountStatus =
  | { readonly state: 'connected'; readonly signedInAs?: string; readonly plan?: string }
  | { readonly state: 'signed_out' | 'not_installed' }
  | { readonly state: 'not_allowed' | 'could_not_check'; readonly reason: string }

export type AiAccountStatuses = Readonly<Record<AiAccount, AiAccountStatus>>

export type AiAccountsState =
  | { readonly phase: 'looking' }
  | { readonly phase: 'ready'; readonly statuses: AiAccountStatuses; readonly defaults: AiDefaults }

/** The answer to a change of the choices, or to opening a sign-in. */
export type AiAccountResult = { readonly ok: true } | { readonly ok: false; readonly message: string }

/** What a status command printed, and whether it exited with 0. */
export type StatusAnswer = { readonly ok: boolean; readonly stdout: string; readonly stderr: string }

export const AI_STATUS_ARGUMENTS: Readonly<Record<AiAccount, readonly string[]>> = {
  claude: ['auth', 'status'],
  codex: ['login', 'status'],
}

export const AI_SIGN_IN_ARGUMENTS: Readonly<Record<AiAccount, readonly string[]>> = {
  claude: ['auth', 'login', '--claudeai'],
  codex: ['login'],
}

const CLAUDE_SUBSCRIPTION_METHOD = 'claude.ai'
/**
 * The values are functions so that `t` runs when a reason is read, not once when the module loads.
 */
const CLAUDE_OTHER_SIGN_INS: Readonly<Record<string, () => string>> = {
  api_key: () => t('an API key'),
  api_key_helper: () => t('an API key helper'),
  oauth_token: () => t('a token'),
  third_party: () => t('a cloud account'),
}
const QUOTED_MAX = 300

/** A connected account may still only be looked at: no steps are made on it for now. */
export function makesPosts(account: AiAccount, { state }: AiAccountStatus): boolean {
  // A connected Codex still gives false while whyStepsAreOff returns a reason for it.
  return state === 'connected' && !whyStepsAreOff(account)
}

export function hasAiForPosts(statuses: AiAccountStatuses): boolean {
  return AI_ACCOUNTS.some(account => makesPosts(account, statuses[account]))
}

export function readAiAccountStatus(account: AiAccount, answer: StatusAnswer): AiAccountStatus {
  return account === 'claude' ? readClaudeAuthStatus(answer) : readCodexLoginStatus(answer)
}

/** The exit code is ignored: Claude Code exits with 1 when it is merely signed out. */
export function readClaudeAuthStatus({ stdout, stderr }: StatusAnswer): AiAccountStatus {
  const { loggedIn, authMethod, email, subscriptionType } = fieldsOf(parsedJson(stdout))
  // Output that is not JSON lands here too: "unknown command" and an empty stdout both leave
  // `loggedIn` without a boolean.
  if (typeof loggedIn !== 'boolean') {
    // Stdout is quoted only when stderr is blank.
    const value = stderr.trim() || stdout
    return {
      state: 'could_not_check',
      get reason() {
        return t('Claude Code did not say whether it is signed in{said}.', { said: saidNote(value) })
      },
    }
  }
  if (!loggedIn) return { state: 'signed_out' }
  const method = filledText(authMethod)
  // The match is exact, so a sign-in that names no method is refused just like an unknown one.
  if (method !== CLAUDE_SUBSCRIPTION_METHOD) {
    return {
      state: 'not_allowed',
      get reason() {
        return otherSignInReason(method)
      },
    }
  }
  const signedInAs = filledText(email)
  const plan = filledText(subscriptionType)
  // An absent email or plan leaves its key out of the status. A plan of " max " is trimmed and
  // shown as "Max".
  return { state: 'connected', ...(signedInAs && { signedInAs }), ...(plan && { plan: capitalised(plan) }) }
}

export function readCodexLoginStatus({ ok, stdout, stderr }: StatusAnswer): AiAccountStatus {
  // The phrases are looked for in both streams; the newline keeps the end of one from joining the
  // start of the other.
  const output = `${stdout}\n${stderr}`
  if (!ok) {
    // Tested only after a failing exit: "Not logged in" then means signed out, and other words
    // mean the check itself failed.
    if (/not (?:logged|signed) in/i.test(output)) return { state: 'signed_out' }
    const value = output
    return {
      state: 'could_not_check',
      get reason() {
        return t('Codex did not say whether it is signed in{said}.', { said: saidNote(value) })
      },
    }
  }
  // After a good exit, the mention of an API key is the one thing that refuses the account;
  // "Logged in using ChatGPT" passes.
  if (!/api key/i.test(output)) return { state: 'connected' }
  return {
    state: 'not_allowed',
    get reason() {
      return t(
        'Codex is signed in with an API key, so its calls would bill the API and not your ChatGPT plan. Vellora runs on your plan: sign in with ChatGPT instead.',
      )
    },
  }
}

function otherSignInReason(method: string | undefined): string {
  // The method comes from the tool's output, so it is looked up as an own key. A plain index with
  // "toString" would find the function every object inherits instead of falling through to "does
  // not know (toString)".
  const how =
    ownValue(CLAUDE_OTHER_SIGN_INS, method ?? '')?.() ??
    t('a sign in Vellora does not know ({method})', { method: method ?? t('none named') })
  return t(
    'Claude Code is signed in with {how}, which would bill that and not your Claude subscription. Vellora runs on your subscription: sign in with it instead.',
    { how },
  )
}

function saidNote(words: string): string {
  // The end of the output is kept, not its start. Blank output gives an empty note, so the
  // sentence closes directly with "whether it is signed in."
  const quotedEnd = words.trim().slice(-QUOTED_MAX)
  return quotedEnd && t(' (it said: {said})', { said: quotedEnd })
}
