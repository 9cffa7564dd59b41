import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import type { LackingTools } from '@vellora/records/addons/routing/stand-in-making.ts'
import type { Wording } from '@vellora/records/core/sentence.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'
import type { LessonDraft } from '@vellora/records/lessons/lesson-drafts.ts'
import type { Lesson } from '@vellora/records/lessons/lessons.ts'
import type { PostFaults } from '@vellora/records/lessons/live-fix-lessons.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import type { MakingProgress } from '@vellora/records/making/making-progress.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import type { Clock } from '../../base/clock.ts'
import type { PostStepsSource } from '../../runner/post-steps/post-steps-source.ts'
import type { StepFilesSource } from '../../runner/post-steps/step-files-source.ts'
import type { RunRecipeOptions, StepExecutors } from '../../runner/run-types.ts'
import type { OnlinePresence } from '../../session/waiting-service.ts'
import type { onlineVersionPictures } from '../sources/version-pictures.ts'
import type { MakingReports } from './making-reports.ts'

export type ProgressListener = (event: MakingProgress) => void

/** What the Library gives a Post's Blueprint, and what the Post still needs. */
export type PostMaterials = { readonly supplied: readonly string[]; readonly needsLine: Wording | null }

/** All that a making job uses of the outside world. */
export type MakingDependencies = {
  readonly postsFolder: string
  readonly account: AiAccount
  readonly clock: Clock
  readonly presence?: OnlinePresence | undefined
  readonly log: (line: string) => void
  readonly executors: (
    post: MakingPost,
    recipe: Recipe,
    options?: { readonly programsWhenNeeded?: boolean; readonly chosenVideo?: string | undefined },
  ) => Promise<StepExecutors>
  readonly reports: MakingReports
  readonly steps: PostStepsSource
  readonly files?: StepFilesSource
  readonly versionPictures?: ReturnType<typeof onlineVersionPictures>
  /** The paid tools that have no sign-in on this Computer at all. */
  readonly notConnected: () => Promise<readonly CostTool[]>
  /** Why this Computer could not make one of the steps, if so. */
  readonly whyNotHere?: (steps: Recipe['steps']) => Promise<string | undefined>
  /** Null when it cannot be read. */
  readonly readBalance?: (tool: CostTool) => Promise<number | null>
  readonly lacking?: () => Promise<LackingTools>
  readonly freeSteps?: (post: MakingPost, recipe: Recipe) => NonNullable<RunRecipeOptions['freeSteps']>
  readonly materials?: (post: MakingPost) => Promise<PostMaterials | undefined>
  readonly lessons?: (post: MakingPost) => Promise<readonly Lesson[]>
  readonly liveLessons?: {
    readonly keep: (post: MakingPost, drafts: readonly LessonDraft[]) => Promise<unknown>
    readonly recent: (post: MakingPost) => Promise<readonly PostFaults[]>
    readonly cameBack?: (post: MakingPost) => Promise<unknown>
  }
  readonly progress?: ProgressListener
  /** Makes the listener that tells the other Members which step the Post is at. */
  readonly stepBoundaries?: (post: MakingPost, recipe: Recipe) => ProgressListener
}

/** One job: its Post, its dependencies, and the signal that stops it. */
export type PostJob = {
  readonly post: MakingPost
  readonly deps: MakingDependencies
  readonly signal: AbortSignal
}
