import { AGENT_CHAT_CHANNELS } from '../agent-chat/channels.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { operation } from './frame.ts'

/** The agent, and the links that it and the window's screens show. */
export const agentChatApi = (host: BridgeHost) => ({
  /** Opens a web or e-mail address in the person's browser; false when it is neither. */
  openLink: operation<[address: string], boolean>(host, AGENT_CHAT_CHANNELS.openLink),
})
