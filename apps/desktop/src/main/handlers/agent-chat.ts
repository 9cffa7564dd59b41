import { chatLinkAddress } from '@vellora/records/agent/chat/chat-markdown.ts'
import { AGENT_CHAT_CHANNELS } from '../../agent-chat/channels.ts'
import { answeringOnlyTo } from '../window-calls/app-page.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export function serveAgentChat(link: WindowLink, openAddress: (address: string) => Promise<void>): void {
  link.handleWindowCalls({
    [AGENT_CHAT_CHANNELS.openLink]: answeringOnlyTo(link.pageUrl)(async typed => {
      const address = typeof typed === 'string' ? chatLinkAddress(typed) : undefined
      if (address === undefined) return false
      await openAddress(address)
      return true
    }),
  })
}
