import type { AiAccount } from '../../accounts/ai-accounts.ts'
import type { ActionScreen } from '../../actions/action-list-entries.ts'
import type { DroppedVideo } from '../../planning/reference/reference-video.ts'
import type { AnyShownChange } from '../changes/agent-changes.ts'
import type { AgentChat, AgentChatSummary, PlanningScope } from './agent-chat.ts'
import type { AiChoice } from './agent-chat-choice.ts'
import type { RefusalBlock } from './agent-shown.ts'

/** The signed-in person's chats with the agent, as the window sees them. */
export type AgentChatState = {
  /** `idle` while nobody is signed in, or their chats are being read. */
  readonly phase: 'idle' | 'ready'
  /** The most recently updated first. */
  readonly chats: readonly AgentChatSummary[]
  readonly current?: AgentChat
  readonly writing?: AgentWriting
  readonly account: { readonly name: AiAccount; readonly state: ChatAccountState }
  /** What the next message is asked with. */
  readonly choice: AiChoice
  /** Also set for a planning chat whose first message is not sent yet. */
  readonly planning?: PlanningScope
  /** The proposal card whose Pipeline is being made. */
  readonly deciding?: CardPlace
  readonly saveProblem?: string
}

/** A reply that is under way. */
export type AgentWriting = {
  readonly chatId: string
  /** The words so far, without the blocks that are meant for Vellora. */
  readonly text: string
  readonly refusals?: readonly RefusalBlock[]
  readonly changes?: readonly AnyShownChange[]
  /** Proposal cards are being written, or their Recipe is being made. */
  readonly card?: 'plan' | 'recipe'
  /** The video that the Member likes is being read. */
  readonly reading?: true
}

/** What the last turn showed of the AI Account. */
export type ChatAccountState = 'unknown' | 'ready' | 'signed_out' | 'missing' | 'not_allowed'

export type CardPlace = { readonly messageId: string; readonly index: number }

/** `problem` is a whole sentence; most are English keys of the word tables. */
export type ChatRefusal = { readonly ok: false; readonly problem: string }

export type ChatAnswer = { readonly ok: true } | ChatRefusal

export const CARD_VERDICTS = ['accept', 'drop', 'yes'] as const
export type CardVerdict = (typeof CARD_VERDICTS)[number]

export type CardAnswer =
  | {
      readonly ok: true
      readonly kind: 'agreed' | 'dropped' | 'accepted' | 'building'
      /** The Pipeline's name. */
      readonly name: string
      /** Why its Library Folders were not linked. */
      readonly unlinked?: string
    }
  | ChatRefusal

export type DroppedVideoAnswer = { readonly ok: true; readonly video: DroppedVideo } | ChatRefusal

/** The screen on which the Member can do what the agent was refused. */
export type ScreenToOpen = { readonly screen: ActionScreen; readonly pageId?: string }
