import type { AgentChangesView } from '@vellora/records/agent/changes/agent-change-record.ts'
import type { ChatAnswer } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { isCount } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { CARD_GONE, type ChangeKeeper } from '../../agent-changes/change-keeper.ts'
import { AGENT_CHANGES_CHANNELS } from '../../agent-changes/window-calls.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const { record, ...CARD_CHANNELS } = AGENT_CHANGES_CHANNELS

/** Window only, which is what keeps the agent from pressing its own cards. */
export function serveAgentChanges(link: WindowLink, keeper: ChangeKeeper): void {
  link.handleWindowOnlyCalls(agentChangesHandlers(keeper))
  keeper.onChange(state => link.tellEveryWindow(AGENT_CHANGES_CHANNELS.changed, state))
}

export function serveChangeRecord(link: WindowLink, view: () => Promise<AgentChangesView>): void {
  link.handleWindowCalls(changeRecordHandlers(view))
}

function agentChangesHandlers(keeper: ChangeKeeper): WindowHandlers {
  const onCard =
    (button: (id: string) => ChatAnswer) =>
    (id: unknown): ChatAnswer =>
      isRecordId(id) ? button(id) : { ok: false, problem: CARD_GONE }
  return handlersOf(CARD_CHANNELS, {
    state: keeper.state,
    press: (id, drawnAt) => onCard(card => keeper.press(card, isCount(drawnAt) ? drawnAt : undefined))(id),
    leave: onCard(keeper.leave),
    cancel: onCard(keeper.cancel),
    undo: onCard(keeper.undo),
  })
}

function changeRecordHandlers(view: () => Promise<AgentChangesView>): WindowHandlers {
  return handlersOf({ record }, { record: async () => ({ ok: true, value: await view() }) })
}
