import type { AiAccountResult, AiAccountsState } from '@vellora/records/accounts/ai-account-status.ts'
import type { AiAccount, ModelAndEffort } from '@vellora/records/accounts/ai-accounts.ts'
import { call, push } from '@vellora/records/window/window-call.ts'

/** The window's calls about Claude Code and Codex on this Computer. It never gets their credentials. */
export const AI_ACCOUNT_CHANNELS = {
  state: call<[], AiAccountsState>('ai-accounts:state'),
  changed: push<AiAccountsState>('ai-accounts:changed'),
  /** The window is back on screen. The first call makes the first look. */
  refresh: call<[], void>('ai-accounts:refresh'),
  /** "Check again". */
  rescan: call<[], void>('ai-accounts:rescan'),
  setDefaultAccount: call<[account: AiAccount], AiAccountResult>('ai-accounts:set-default-account'),
  setModelAndEffort: call<[account: AiAccount, change: Partial<ModelAndEffort>], AiAccountResult>(
    'ai-accounts:set-model-and-effort',
  ),
  signIn: call<[account: AiAccount], AiAccountResult>('ai-accounts:sign-in'),
}
