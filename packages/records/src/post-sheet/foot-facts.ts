import type { AutopilotWait } from '../making/autopilot.ts'
import type { SheetFailure } from '../making/making-failure.ts'
import type { SheetPause } from '../making/paid/tool-pause.ts'
import type { RemakeFacts, RemakePlace } from '../making/remake-place.ts'
import type { PostMaker } from '../making/take-over.ts'
import type { MemberAccess } from '../people/page.ts'
import type { ManualMaker, SheetMaker } from '../posts/maker-words.ts'
import type { MakingOutlook } from '../posts/making-outlook.ts'
import type { PipelineFormat } from '../posts/pipeline-format.ts'
import { loginEnded, type PostChannel } from '../posts/post-channels.ts'
import type { PostState } from '../posts/post-states.ts'
import { approvalPostsNow } from './changes/clip-slot.ts'
import type { SheetCostWait } from './changes/cost-approval-answers.ts'
import type { PostGoesOut } from './post-sheet-times.ts'
import type { VersionCheck } from './version-checks.ts'
import type { PostSheetFix, PostSheetRecipeChange, PostSheetRedo } from './version-next-steps.ts'

/** What decides the foot of a Post sheet. */
export type PostSheetFootInput = {
  readonly access: MemberAccess
  readonly pageName: string
  readonly state: PostState
  /** The rows of the sheet, those of Stories too. */
  readonly channels: readonly PostChannel[]
  /** The Slot in words; null for a test Post. */
  readonly slotLabel: string | null
  readonly goesOut?: PostGoesOut | null
  /** In words: the Post's time, or the first one where nothing goes out at that, and those that go out at others. */
  readonly ownTimes?: { readonly postTime: string; readonly others: string }
  /** These four are the latest Version's. */
  readonly checks: readonly VersionCheck[] | null
  readonly fix: PostSheetFix | null
  readonly redo: PostSheetRedo | null
  readonly recipeChange: PostSheetRecipeChange | null
  readonly costWait: SheetCostWait | null
  readonly maker?: SheetMaker
  readonly pause?: SheetPause
  readonly failure?: SheetFailure
  /** Needed to tell whether a failure's working files are gone. */
  readonly now?: number
  readonly manual?: { readonly maker: ManualMaker }
  readonly autopilot?: boolean
  readonly autopilotWaitsFor?: AutopilotWait
  readonly outlook?: MakingOutlook
  readonly heldBack?: boolean
  readonly clip?: boolean
  /** An edited caption no longer names the Clip's Creator. */
  readonly creditMissing?: boolean
  /** What else stops an approval, in words. */
  readonly approvalProblem?: string | null
  /** Null outside the edit mode; the problem stops saving. */
  readonly edit: { readonly problem?: string } | null
  readonly takeOver?: boolean
  /** Who makes it, or makes it again. */
  readonly making?: PostMaker
  readonly remadeAt?: RemakePlace
  /** The most that a remake pays for. */
  readonly redoPrice?: RemakeFacts['price']
  readonly canMakeNew?: boolean
  readonly slotGone?: boolean
  /** The Version on the screen, where it is not the one that would go out. */
  readonly olderShown?: { readonly shown: number; readonly latest: number }
  readonly format?: PipelineFormat
}

/** The same with what follows from it. */
export type FootFacts = PostSheetFootInput & {
  readonly goesOut: PostGoesOut | null
  /** On how many Channels it goes out. */
  readonly included: number
  /** On how many of them it can go out: it passes over each whose login has ended. */
  readonly reached: number
  /** An approval posts it at once. */
  readonly postsNow: boolean
  /** It has a Slot; a test Post is never approved. */
  readonly approvable: boolean
  /** A Check did not pass. */
  readonly anyway: boolean
}

export function footFacts(input: PostSheetFootInput): FootFacts {
  const { slotLabel, channels, checks, clip = false } = input
  const slot = slotLabel === null ? null : { label: slotLabel, come: false }
  const goesOut = input.goesOut === undefined ? slot : input.goesOut
  const included = channels.filter(channel => channel.included)
  return {
    ...input,
    goesOut,
    included: included.length,
    reached: included.filter(channel => !loginEnded(channel)).length,
    postsNow: approvalPostsNow({ missed: goesOut?.come ?? false, clip }),
    approvable: slotLabel !== null,
    anyway: checks?.some(({ passed }) => !passed) ?? false,
  }
}
