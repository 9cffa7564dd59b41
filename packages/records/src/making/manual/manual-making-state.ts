/** What the Manual making screen and the agent are told of the Post that is made by hand. */
import type { AiAccount, ModelAndEffort } from '../../accounts/ai-accounts.ts'
import type { Platform } from '../../channels/channel.ts'
import type { ChecksReport } from '../../checks/checks.ts'
import type { ClipFact } from '../../footage/uploaded/uploaded-clip-info.ts'
import type { AgentCaptions } from '../../posts/captions/agent-captions.ts'
import type { ManualField } from './manual-fields.ts'
import type { ManualMakingView } from './manual-making.ts'
import type { ManualPaidOffer } from './manual-paid.ts'
import type { ManualChange } from './manual-record.ts'

export type ManualMakingState =
  | { readonly phase: 'closed' }
  | { readonly phase: 'opening'; readonly postId: string }
  | { readonly phase: 'open'; readonly session: ManualSession }
  | { readonly phase: 'refused'; readonly postId: string; readonly message: string }

export type ManualRefusal = { readonly ok: false; readonly message: string }

/** The answer to a press. */
export type ManualResult = { readonly ok: true } | ManualRefusal

export type ManualEditValue = string | readonly string[] | AgentCaptions

/** The Maker's changes to a step's result, by field key. */
export type ManualEdits = Readonly<Record<string, ManualEditValue>>

export type ManualSession = {
  readonly postId: string
  readonly pageId: string
  readonly pipelineId: string
  readonly version: number
  readonly pageName: string
  readonly pageColour: string
  readonly pipelineName: string
  readonly goesOutAt: string
  /** The Maker's user name. */
  readonly maker: string
  readonly view: ManualMakingView
  /** By step id, for the steps that are made. */
  readonly cards: Readonly<Record<string, ManualCard>>
  /** `made` once the step was made with the note. */
  readonly changes: readonly (ManualChange & { readonly made: boolean })[]
  readonly choice: ManualChoice
  readonly uploaded: { readonly name: string; readonly video: ManualVideo | null } | null
  readonly working: ManualWorking | null
  /** Set while a chosen video is being vetted. */
  readonly taking: { readonly line: string; readonly startedAt: number } | null
  readonly paid: ManualPaidCard | null
  readonly finish: ManualFinishCard | null
  /** Where the Post goes; empty while that is not known. */
  readonly platforms: readonly Platform[]
  readonly finished: { readonly state: string } | null
  /** Why the Post can't be made here any more. */
  readonly ended: string | null
  readonly problem: string | null
}

export type ManualChoice = ModelAndEffort & {
  readonly account: AiAccount
  /** The name of the step whose own Model and effort these are. */
  readonly own?: string
}

export type ManualWorking = {
  readonly step: string
  readonly what: 'making' | 'changing'
  readonly startedAt: number
  /** The making process's status line. */
  readonly note?: string
}

export type CardField = ManualField & {
  /** A read-only field whose value depends on what is chosen in the field named `key`. */
  readonly follows?: { readonly key: string; readonly values: Readonly<Record<string, string>> }
}

export type ManualPicture = {
  readonly src: string
  readonly ratio: '1:1' | '4:5' | '9:16'
  readonly says?: string
}

export type ManualVideo = { readonly src: string; readonly poster: string | null; readonly seconds: number }

/** A sound or a video that a step made. */
export type ManualPlayable = { readonly kind: 'sound' | 'video'; readonly src: string }

/** What a step made. */
export type ManualCard = {
  readonly fields: readonly CardField[]
  /** One line that names what the step wrote. */
  readonly file: string | null
  /** The fields say why. */
  readonly madeNothing?: true
  readonly pictures?: readonly ManualPicture[]
  readonly played?: ManualPlayable
  readonly checks?: ChecksReport
  readonly facts?: readonly ClipFact[]
  readonly video?: ManualVideo
}

export type ManualPaidCard = { readonly step: string } & (
  | { readonly kind: 'offer'; readonly offer: ManualPaidOffer; readonly why: string | null }
  | { readonly kind: 'reading'; readonly toolName: string }
  | { readonly kind: 'unread'; readonly toolName: string; readonly message: string }
)

/** The last card; `reading` and `unread` are about the Post's Channels. */
export type ManualFinishCard = {
  readonly reading: boolean
  readonly unread: string | null
  /** Those that it reaches, with the time of each. */
  readonly channels: readonly { readonly platform: Platform; readonly name: string; readonly at: string }[]
  /** Whether the Maker's own finished video is labelled; null where that can't be chosen. */
  readonly aiMadeLabel: boolean | null
  /** What the platforms are told beside the words, such as where the AI-made label goes. */
  readonly labels: readonly { readonly name: string; readonly text: string }[]
  readonly words: readonly { readonly platform: Platform; readonly text: string }[]
  readonly blocked: string | null
  readonly failedChecks: readonly string[]
  /** Changes with when and where the Post goes out, so that a press can say what it saw. */
  readonly stamp: string
}
