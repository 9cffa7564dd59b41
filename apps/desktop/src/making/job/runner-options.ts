import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import type { RulesLook } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import type { TextStyle } from '@vellora/records/text-style/text-style.ts'
import type { AddonFolders } from '../../addons/run/addon-python.ts'
import type { PostUpload } from '../../post-upload/post-upload.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import type { CredentialVault } from '../../session/credential-store.ts'
import type { PlatesLibrary } from '../../steps/media-steps/upload/save-plates.ts'
import type { MakingConfig } from '../process/worker-protocol.ts'
import type { PostSources } from './post-sources.ts'

/** What a Pipeline's settings mean for the steps of its Posts. */
export type PipelineMaking = Pick<RulesLook, 'rules' | 'look' | 'addMusic'> & {
  readonly alsoStory: boolean
  readonly textStyle: TextStyle
}

/** Everything that the step runners of one Post are built from. */
export type RunnerOptions = PostSources & {
  readonly post: MakingPost
  readonly recipe: Recipe
  /** The video that the Maker of a Post made by hand chose on this Computer. Nothing from outside names one. */
  readonly chosenVideo?: string | undefined
  /** Null unless the Version is made for a Redo. */
  readonly redoNote: string | null
  readonly account: AiAccount
  /** Runs an AI step on the job's AI Account. */
  readonly ai: StepExecutor
  readonly pipeline: PipelineMaking
  readonly ffmpeg: FfmpegPrograms
  readonly config: MakingConfig
  readonly env: NodeJS.ProcessEnv
  readonly addons?: AddonFolders | undefined
  readonly store: CredentialVault
  readonly upload: PostUpload
  /** Where a handed-in Post's plates are saved. */
  readonly library: PlatesLibrary
  readonly log: (line: string) => void
}
