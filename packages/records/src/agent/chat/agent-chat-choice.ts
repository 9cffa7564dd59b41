import {
  AI_ACCOUNTS,
  type AiAccount,
  type AiDefaults,
  currentModel,
  isEffortOf,
  isModelOf,
  type ModelAndEffort,
} from '../../accounts/ai-accounts.ts'
import type { AgentChat } from './agent-chat.ts'

/** Who a question goes to, and how hard it thinks. */
export type AiChoice = ModelAndEffort & { readonly account: AiAccount }

/** The account that a new chat asks: the chosen one, or the first that can be asked. */
export function accountForNewChat(chosen: AiAccount, askable: readonly AiAccount[]): AiAccount {
  return [chosen, ...AI_ACCOUNTS].find(account => askable.includes(account)) ?? 'claude'
}

export function newChatChoice(
  { account: chosen, choices }: AiDefaults,
  askable: readonly AiAccount[],
): AiChoice {
  const account = accountForNewChat(chosen, askable)
  return { account, ...choices[account] }
}

/** What a chat asks with. A Model or an effort that is no longer offered gives way to the default. */
export function chatChoice(
  { account, model, effort }: Pick<AgentChat, 'account' | 'model' | 'effort'>,
  { choices }: AiDefaults,
): AiChoice {
  const current = currentModel(model)
  return {
    account,
    model: isModelOf(account, current) ? current : choices[account].model,
    effort: isEffortOf(account, effort) ? effort : choices[account].effort,
  }
}

export function withChoice(chat: AgentChat, { model, effort }: Partial<ModelAndEffort>): AgentChat {
  return { ...chat, ...(model !== undefined && { model }), ...(effort !== undefined && { effort }) }
}
