import { randomUUID } from 'node:crypto'
import { CHANGE_NOT_IN_MEMBERS_TURN } from '@vellora/records/agent/changes/agent-change-frame.ts'
import { changeLiveOf } from '@vellora/records/agent/changes/agent-change-record.ts'
import { type AnyShownChange, changeAgentAnswer } from '@vellora/records/agent/changes/agent-changes.ts'
import { refusalOpensScreen } from '@vellora/records/agent/chat/agent-shown.ts'
import type { ToolAnswer } from '@vellora/records/agent/tools/tool-answer.ts'
import type { Language } from '@vellora/records/core/words.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import type { DecidedChange, ToolAnswerDeps } from '../agent-tools/reads.ts'
import type { ToolCallContext } from '../agent-tools/tool-run.ts'
import type { ChangeKeeper } from './change-keeper.ts'
import { prepareChange, putBackOf } from './change-prepares.ts'
import type { ChangeRecord } from './change-record.ts'
import type { ChangeWays } from './prepared-change.ts'

const NO_ROOM =
  "Vellora has no room for another card under this reply. Nothing was shown or changed. Ask for it again after the Member's next message."

export type ChangeDeps = {
  readonly call: WindowCall
  readonly changes: ChangeKeeper
  readonly record: ChangeRecord
  readonly ways: ChangeWays
}

type AnswerChangeDeps = ChangeDeps & {
  readonly context: ToolCallContext
  readonly language: Language
  readonly openScreen?: ToolAnswerDeps['openScreen']
}

/** Shows the card for a change that the agent asks for, and tells the agent what the Member made of it. */
export async function answerChange(
  { asked, page }: DecidedChange,
  deps: AnswerChangeDeps,
): Promise<ToolAnswer> {
  const { call, changes, record, context, language, openScreen } = deps
  const { signal } = context
  const ways = { ...deps.ways, signal }
  const prepared = await prepareChange(asked, { page, call, language, ways })
  if (!prepared.ok) {
    const { refused } = prepared
    if (refused) context.show(refused)
    if (refused?.screen && refusalOpensScreen(refused)) openScreen?.(refused.screen, refused.page)
    return textAnswer(prepared.agent)
  }
  if (signal.aborted) return textAnswer(CHANGE_NOT_IN_MEMBERS_TURN)

  const card: AnyShownChange = { kind: 'change', id: randomUUID(), ...prepared.card }
  // A card that is not drawn could never be pressed, and would block the chat while it waits.
  if (!context.show(card)) return textAnswer(NO_ROOM)
  record.asked(card, page.name)
  const endWait = context.waitForMember()
  try {
    const putBack = prepared.planned && putBackOf(card, call, ways)
    const end = await changes.ask(card.id, { ...prepared.steps, ...(putBack && { putBack }) }, signal)
    const ended: AnyShownChange = { kind: 'change', id: card.id, ...(prepared.ended?.() ?? prepared.card) }
    context.show({ ...ended, outcome: end.outcome, done: end.done })
    return textAnswer(changeAgentAnswer(card, end, ways.manual?.()?.held()))
  } finally {
    endWait()
  }
}

/** Gives the keeper the signed-in Member's recorded cards, each with its Undo. */
export async function restoreChanges({ record, changes, call, ways }: ChangeDeps): Promise<void> {
  for (const kept of await record.read()) {
    const { card, putBack } = kept
    changes.restore(changeLiveOf(kept), putBack ? putBackOf(card, call, ways) : undefined, putBack?.steps)
  }
}

function textAnswer(text: string): ToolAnswer {
  return { text, isError: false }
}
