import { basename, join } from 'node:path'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { UPLOADED_FILES } from '@vellora/records/footage/uploaded/uploaded-video.ts'
import { manualMakingView, manualStepsOf } from '@vellora/records/making/manual/manual-making.ts'
import type { ManualMakingPost } from '@vellora/records/making/manual/manual-making-post.ts'
import { EMPTY_MANUAL_RECORD } from '@vellora/records/making/manual/manual-record.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { markPostByHand } from '../making/by-hand-marker.ts'
import { NO_RECIPE } from '../making/process/worker-protocol.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { readManualRecord } from './manual-record-file.ts'
import type { OpenPost } from './open-post.ts'
import { type UploadDeps, uploadedStepsOf } from './uploaded-video.ts'

/** The last Maker's own video, which comes from online. */
const CARRIED_VIDEO = { source: basename(UPLOADED_FILES.video), name: basename(UPLOADED_FILES.video) }

export type FolderDeps = UploadDeps & {
  readonly postsFolder: string
  readonly account: () => Promise<AiAccount>
}

/** Sets a Post up from what the online service says of it and what its Maker left in its folder. */
export async function readOpenPost(
  opened: ManualMakingPost,
  deps: FolderDeps,
  warn: (line: string) => void,
): Promise<{ readonly post: OpenPost; readonly damaged: boolean }> {
  const { postId, pickedUpAt, creditCaps } = opened.post
  const folder = join(deps.postsFolder, postId)
  if (pickedUpAt !== undefined) {
    await markPostByHand(folder, pickedUpAt).catch(error =>
      warn(`Post ${postId}: could not note that it is made by hand: ${describeFailure(error)}`),
    )
  }
  const recipe = recipeOf(opened)
  const account = await deps.account()
  const base = { recipe, steps: manualStepsOf(recipe, account) }
  const { record: own, damaged, missing } = await readManualRecord(folder)
  const record = missing && opened.uploaded ? { ...own, uploaded: CARRIED_VIDEO } : own
  const lane = record.uploaded ? await uploadedStepsOf({ opened, base, account }, deps) : base
  const view = manualMakingView({
    steps: lane.steps,
    journal: { steps: {} },
    outputs: new Set(),
    record: EMPTY_MANUAL_RECORD,
    creditCaps,
  })
  const post: OpenPost = {
    opened,
    folder,
    account,
    base,
    lane,
    record,
    view,
    sentBack: [],
    shown: false,
    held: false,
    taking: null,
    problem: null,
    cards: {},
    balances: new Map(),
    finished: null,
  }
  return { post, damaged }
}

function recipeOf({ post: { recipe } }: ManualMakingPost): Recipe {
  if (!recipe) throw new LibraryCacheError(NO_RECIPE, false)
  const read = parseRecipe({ steps: recipe.steps })
  if (read.ok) return read.value
  throw new LibraryCacheError(
    sentence('Recipe version {version} cannot run: {problems}', {
      version: recipe.version,
      problems: asSentence(read.problems.join(' ')),
    }),
    false,
  )
}
