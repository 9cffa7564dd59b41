import { answerChange, type ChangeDeps, restoreChanges } from '../../agent-changes/answer-change.ts'
import { createChangeKeeper } from '../../agent-changes/change-keeper.ts'
import { createChangeRecord } from '../../agent-changes/change-record.ts'
import { manualHeldOf } from '../../agent-changes/prepare-manual-making.ts'
import type { ChangeWays } from '../../agent-changes/prepared-change.ts'
import type { AgentChatDeps } from '../../agent-chat/chat-deps.ts'
import type { ToolAnswerDeps } from '../../agent-tools/reads.ts'
import { localTimeZone } from '../../base/time-zone.ts'
import { serveAgentChanges, serveChangeRecord } from '../handlers/agent-changes.ts'
import type { WiringContext } from './context.ts'

export type WiredChanges = {
  /** For the agent's tools. */
  readonly tools: (
    openScreen: ToolAnswerDeps['openScreen'],
  ) => Pick<ToolAnswerDeps, 'answerChange' | 'manualPost'>
  /** For the chat keeper. */
  readonly chat: Pick<AgentChatDeps, 'changeAsking' | 'changeRecord'>
}

/** The agent's change cards and their record. */
export function wireAgentChanges(
  { link, session, language, dataPath, log, atQuit }: WiringContext,
  ways: ChangeWays,
): WiredChanges {
  const record = createChangeRecord({ root: dataPath('agent-chats'), session, logger: log('agent-chat') })
  const changes = createChangeKeeper({ onSettled: record.settled })
  const deps: ChangeDeps = { call: link.callAsWindow, changes, record, ways }
  const view = async () => ({ timeZone: localTimeZone(), changes: await record.read() })

  serveAgentChanges(link, changes)
  serveChangeRecord(link, view)
  // The session starts after the wiring, so this covers the start too.
  session.onChange(({ phase }) => {
    if (phase === 'signed_in') void restoreChanges(deps)
  })
  // A card that changes the language restarts Vellora a moment after it has settled.
  atQuit(record.written)

  return {
    tools: openScreen => ({
      answerChange: (change, context) => answerChange(change, { ...deps, context, language, openScreen }),
      manualPost: () => manualHeldOf(ways.manual?.()),
    }),
    chat: { changeAsking: changes.asking, changeRecord: view },
  }
}
