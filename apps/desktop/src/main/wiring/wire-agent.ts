import { serveAgentChat } from '../handlers/agent-chat.ts'
import type { WiringContext } from './context.ts'

export function wireAgent({ runtime, link }: WiringContext): void {
  serveAgentChat(link, runtime.addresses.open)
}
