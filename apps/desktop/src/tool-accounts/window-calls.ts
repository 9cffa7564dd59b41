import type { ToolAccount } from '@vellora/records/accounts/tool-accounts.ts'
import type {
  HeygenKeyResult,
  ToolAccountResult,
  ToolAccountsState,
} from '@vellora/records/accounts/tool-accounts-state.ts'
import { call, push } from '@vellora/records/window/window-call.ts'

/** The window's calls about the Member's accounts at paid tools. It never gets a token or key. */
export const TOOL_ACCOUNT_CHANNELS = {
  state: call<[], ToolAccountsState>('tool-accounts:state'),
  changed: push<ToolAccountsState>('tool-accounts:changed'),
  /** The window is back on screen. The first call makes the first look. */
  refresh: call<[], void>('tool-accounts:refresh'),
  /** "Check again". */
  rescan: call<[], void>('tool-accounts:rescan'),
  /** Answers once the sign-in in the browser has ended. */
  signIn: call<[tool: ToolAccount], ToolAccountResult>('tool-accounts:sign-in'),
  signOut: call<[tool: ToolAccount], ToolAccountResult>('tool-accounts:sign-out'),
  addHeygenKey: call<[pasted: string], HeygenKeyResult>('tool-accounts:add-heygen-key'),
}
