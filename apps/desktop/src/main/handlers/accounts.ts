import type { AiAccountKeeper } from '../../ai-accounts/ai-account-keeper.ts'
import { AI_ACCOUNT_CHANNELS } from '../../ai-accounts/window-calls.ts'
import type { ToolAccountKeeper } from '../../tool-accounts/tool-account-keeper.ts'
import { TOOL_ACCOUNT_CHANNELS } from '../../tool-accounts/window-calls.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export function serveAiAccounts(link: WindowLink, keeper: AiAccountKeeper): void {
  link.handleWindowCalls(aiAccountHandlers(keeper))
  keeper.onChange(state => link.tellEveryWindow(AI_ACCOUNT_CHANNELS.changed, state))
}

/** The keeper checks the arguments itself. */
export function aiAccountHandlers(keeper: AiAccountKeeper): WindowHandlers {
  return handlersOf(AI_ACCOUNT_CHANNELS, keeper)
}

export function serveToolAccounts(link: WindowLink, keeper: ToolAccountKeeper): void {
  link.handleWindowCalls(toolAccountHandlers(keeper))
  keeper.onChange(state => link.tellEveryWindow(TOOL_ACCOUNT_CHANNELS.changed, state))
}

export function toolAccountHandlers(keeper: ToolAccountKeeper): WindowHandlers {
  return handlersOf(TOOL_ACCOUNT_CHANNELS, keeper)
}
