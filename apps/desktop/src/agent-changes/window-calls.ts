import type { AgentChangesView } from '@vellora/records/agent/changes/agent-change-record.ts'
import type { ChangeLive } from '@vellora/records/agent/changes/change-live.ts'
import type { ChatAnswer } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { call, push, tryCall } from '@vellora/records/window/window-call.ts'

/**
 * The window's calls about the agent's change cards. Only the window reaches `state` and the four buttons. Their
 * `problem` is an English key of the word tables.
 */
export const AGENT_CHANGES_CHANNELS = {
  state: call<[], readonly ChangeLive[]>('agent-changes:state'),
  changed: push<readonly ChangeLive[]>('agent-changes:changed'),
  /** `drawnAt`: the time by which the card spoke, in milliseconds. */
  press: call<[cardId: string, drawnAt?: number], ChatAnswer>('agent-changes:press'),
  /** Not now. */
  leave: call<[cardId: string], ChatAnswer>('agent-changes:leave'),
  cancel: call<[cardId: string], ChatAnswer>('agent-changes:cancel'),
  /** Answers at once; the putting back comes with the pushed states. */
  undo: call<[cardId: string], ChatAnswer>('agent-changes:undo'),
  record: tryCall<[], AgentChangesView>('agent-changes:record'),
}
