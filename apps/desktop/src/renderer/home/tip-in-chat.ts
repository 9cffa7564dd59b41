import { createStore } from '../kit/state/store.ts'

/** Whether a tip stands unanswered in the agent's chat. No other is offered then: it would take that one's place. */
export const tipInChat = createStore({ isWaiting: false })
