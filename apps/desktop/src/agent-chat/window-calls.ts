/*
 * Ties each channel name of the agent panel to the types of its arguments and its answer, so that
 * both ends of a call can be checked against one table. Entries made with `call` have arguments
 * and an answer, while those made with `push` carry a single value and no answer type. Sending a
 * message only confirms the start of a turn; the chat's progress then arrives as whole states on
 * the `changed` channel.
 */
import type { ModelAndEffort } from '@vellora/records/accounts/ai-accounts.ts'
import type { AgentContext } from '@vellora/records/agent/chat/agent-chat.ts'
import type {
  AgentChatState,
  CardAnswer,
  CardVerdict,
  ChatAnswer,
  DroppedVideoAnswer,
  ScreenToOpen,
} from '@vellora/records/agent/chat/agent-chat-state.ts'
import type { PipelineMadeFrom } from '@vellora/records/pipelines/new-pipeline.ts'
import type { RoundPicks } from '@vellora/records/planning/agent-plan.ts'
import type { LookPick } from '@vellora/records/planning/card-look.ts'
import type { ChatFile } from '@vellora/records/planning/chat-files.ts'
import { call, push } from '@vellora/records/window/window-call.ts'

/**
 * Spread at the end of both `send` and `answer`, so typed messages and tapped picks take the same
 * extras in the same order. The extras go by position: to pass only `videoIds`, a caller gives
 * `undefined` for the two before it.
 */
type WithMessage = [context?: AgentContext, files?: readonly ChatFile[], videoIds?: readonly string[]]

/** The agent panel's calls. */
export const AGENT_CHAT_CHANNELS = {
  state: call<[], AgentChatState>('agent-chat:state'),
  changed: push<AgentChatState>('agent-chat:changed'),
  /** Answers once the turn has started; the reply comes with the pushed states. */
  send: call<[message: string, ...WithMessage], ChatAnswer>('agent-chat:send'),
  retry: call<[context?: AgentContext], ChatAnswer>('agent-chat:retry'),
  stop: call<[], void>('agent-chat:stop'),
  newChat: call<[], void>('agent-chat:new'),
  beginPlanning: call<[pageId: string, pageName: string], ChatAnswer>('agent-chat:begin-planning'),
  /** Sends the taps under a round of questions as the Member's message. */
  answer: call<[picks: RoundPicks, ...WithMessage], ChatAnswer>('agent-chat:answer'),
  decide: call<
    [messageId: string, index: number, what: CardVerdict, madeFrom?: PipelineMadeFrom, look?: LookPick],
    CardAnswer
  >('agent-chat:decide'),
  buildAgain: call<[messageId: string], CardAnswer>('agent-chat:build-again'),
  pick: call<[change: Partial<ModelAndEffort>, useForNewChats?: boolean], ChatAnswer>('agent-chat:pick'),
  open: call<[chatId: string], void>('agent-chat:open'),
  remove: call<[chatId: string], void>('agent-chat:remove'),
  /** Opens a web or e-mail address in the person's browser; false when it is neither. */
  openLink: call<[address: string], boolean>('agent-chat:open-link'),
  openScreen: push<ScreenToOpen>('agent-chat:open-screen'),
  tellTeam: call<[messageId: string, index: number], ChatAnswer>('agent-chat:tell-team'),
  holdVideo: call<[path: string], DroppedVideoAnswer>('agent-chat:hold-video'),
  letGoOfVideos: call<[ids: readonly string[]], void>('agent-chat:let-go-of-videos'),
}
