import { chatLinkAddress } from '@vellora/records/agent/chat/chat-markdown.ts'
import { AGENT_CHAT_CHANNELS } from '../../agent-chat/channels.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

type OpenAddress = (address: string) => Promise<void>

export function serveAgentChat(link: WindowLink, openAddress: OpenAddress): void {
  link.handleWindowCalls(agentChatHandlers(openAddress))
}

export function agentChatHandlers(openAddress: OpenAddress): WindowHandlers {
  return handlersOf(AGENT_CHAT_CHANNELS, {
    async openLink(typed) {
      const address = typeof typed === 'string' ? chatLinkAddress(typed) : undefined
      if (address === undefined) return false
      await openAddress(address)
      return true
    },
  })
}
