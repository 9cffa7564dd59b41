import { call } from '@vellora/records/core/window-call.ts'

export const AGENT_CHAT_CHANNELS = {
  /** Opens a web or e-mail address in the person's browser; false when it is neither. */
  openLink: call<[address: string], boolean>('agent-chat:open-link'),
}
