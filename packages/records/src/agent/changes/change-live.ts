import type { Wording } from '../../core/sentence.ts'
import type { SpentByTool } from '../../costs/spent-by-tool.ts'

/** How far a change card has come, from its question to being put back. */
export type ChangePhase =
  | 'asking'
  | 'left'
  | 'doing'
  | 'done'
  | 'failed'
  | 'unanswered'
  | 'putting_back'
  | 'cancelled'
  | 'undoing'
  | 'undone'
  | 'undo_failed'

/** What became of the Posts that a change had brought, when it was put back. */
export type PostsPutBack = {
  readonly takenBack: number
  /** The times of those that stay. */
  readonly stay: readonly string[]
  /** What had been paid for those that were taken back. */
  readonly spent?: SpentByTool | undefined
}

/** A change card as it stands now, which every window is told. */
export type ChangeLive = {
  readonly id: string
  readonly phase: ChangePhase
  /** How many steps out of `total` are done, or put back while they are being put back. */
  readonly done: number
  readonly total: number
  /** Why it failed, or could not be put back. */
  readonly problem?: Wording
  /** The step at which it stopped. */
  readonly stoppedAt?: string
  /** Told once it was put back. */
  readonly posts?: PostsPutBack
}
