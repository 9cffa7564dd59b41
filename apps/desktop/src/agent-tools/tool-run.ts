import type { PlanningScope } from '@vellora/records/agent/chat/agent-chat.ts'
import { type AgentShownBlock, withShown } from '@vellora/records/agent/chat/agent-shown.ts'
import { jsonText } from '@vellora/records/core/parsed.ts'
import type { TurnRequest, TurnToolRun } from '../agent-chat/claude-turn.ts'
import { createListeners } from '../base/listeners.ts'

export type RunAbout = Pick<TurnRequest, 'pageId' | 'memberMessage'>

/** What the answer to one tool call knows of its turn, and may do to it. */
export type ToolCallContext = RunAbout & {
  /** Fires when the caller goes away, the turn ends or the server closes. */
  readonly signal: AbortSignal
  /** Stops the turn's clock until the returned function is called. */
  readonly waitForMember: () => () => void
  /** Shows a block under the reply. False when it does not stand there: the list is full, or the turn is over. */
  readonly show: (block: AgentShownBlock) => boolean
  readonly helpUnanswered: () => void
  /** Turns the chat into planning a Pipeline. */
  readonly planOn: (scope: PlanningScope) => void
}

/** What the tools of one chat turn have gathered. */
export type ToolRun = Pick<TurnToolRun, 'onWaiting' | 'onShown' | 'notes'> & {
  readonly contextFor: (callerGone: AbortSignal) => ToolCallContext
  /** Aborts the calls in flight. */
  readonly end: () => void
}

export function createToolRun(about: RunAbout): ToolRun {
  const ended = new AbortController()
  const waiting = createListeners<[isWaiting: boolean]>()
  const showing = createListeners()
  let waits = 0
  let shown: readonly AgentShownBlock[] = []
  let helpUnanswered = false
  let planning: PlanningScope | undefined

  function waitForMember() {
    let isReleased = false
    if (++waits === 1) waiting.emit(true)
    return () => {
      if (isReleased) return
      isReleased = true
      if (--waits === 0) waiting.emit(false)
    }
  }

  function show(block: AgentShownBlock): boolean {
    if (ended.signal.aborted) return false
    shown = withShown(shown, block)
    showing.emit()
    return shown.some(there => jsonText(there) === jsonText(block))
  }

  return {
    onWaiting: waiting.add,
    onShown: showing.add,
    notes: () => ({ shown: [...shown], helpUnanswered, ...(planning && { planning }) }),
    end: () => ended.abort(),
    contextFor: callerGone => ({
      ...about,
      signal: AbortSignal.any([callerGone, ended.signal]),
      waitForMember,
      show,
      helpUnanswered() {
        helpUnanswered = true
      },
      planOn(scope) {
        if (!ended.signal.aborted) planning = scope
      },
    }),
  }
}
