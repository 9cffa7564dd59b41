import { createStore } from '../kit/state/store.ts'

/**
 * Whether a tip stands unanswered in the agent's chat, and whether that is open. No other is offered then: it would take
 * that one's place. Once the chat is closed nobody sees the tip, so it is offered again.
 */
export const tipInChat = createStore({ isWaiting: false, isOpen: false })

export function isTipInSight(): boolean {
  const { isWaiting, isOpen } = tipInChat.get()
  return isWaiting && isOpen
}
