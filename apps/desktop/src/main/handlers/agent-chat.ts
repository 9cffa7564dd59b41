import type { ChatAnswer } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { chatLinkAddress } from '@vellora/records/agent/chat/chat-markdown.ts'
import type { AgentChatKeeper } from '../../agent-chat/chat-keeper.ts'
import type { Sent } from '../../agent-chat/chat-messages.ts'
import { AGENT_CHAT_CHANNELS } from '../../agent-chat/window-calls.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

type OpenAddress = (address: string) => Promise<void>

export function serveAgentChat(link: WindowLink, keeper: AgentChatKeeper, openAddress: OpenAddress): void {
  link.handleWindowCalls(agentChatHandlers(keeper, openAddress))
  keeper.onChange(state => link.tellEveryWindow(AGENT_CHAT_CHANNELS.changed, state))
}

export function agentChatHandlers(keeper: AgentChatKeeper, openAddress: OpenAddress): WindowHandlers {
  return handlersOf(AGENT_CHAT_CHANNELS, {
    ...keeper,
    send: (message, context, files, videos) => keeper.send(message, context, files, videos).then(taken),
    retry: context => keeper.retry(context).then(taken),
    answer: (picks, context, files, videos) => keeper.answer(picks, context, files, videos).then(taken),
    async openLink(typed) {
      const address = typeof typed === 'string' ? chatLinkAddress(typed) : undefined
      if (address === undefined) return false
      await openAddress(address)
      return true
    },
  })
}

/** Answers the window as soon as the turn has started. */
function taken(sent: Sent): ChatAnswer {
  return sent.ok ? { ok: true } : sent
}
