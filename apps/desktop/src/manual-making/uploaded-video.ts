/** A finished video of the Maker's own, in place of the Pipeline's steps. */

import { basename, isAbsolute, join } from 'node:path'
import type { UploadedAbout } from '@vellora/examples/uploaded/words-prompts.ts'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { withPipelineNumbers } from '@vellora/records/checks/steps/uploaded-checks.ts'
import { asSentence, sentence, sentenceBy } from '@vellora/records/core/sentence.ts'
import {
  isUploadableVideo,
  NOT_A_VIDEO_WORDS,
  UPLOADED_FOLDERS,
  uploadedStepIdsTaken,
  uploadedStepIdsTakenWords,
} from '@vellora/records/footage/uploaded/uploaded-video.ts'
import { manualStepsOf } from '@vellora/records/making/manual/manual-making.ts'
import type { ManualRefusal, ManualResult } from '@vellora/records/making/manual/manual-making-state.ts'
import {
  backToSteps,
  chooseUploadedVideo,
  type ManualRecord,
} from '@vellora/records/making/manual/manual-record.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { remove } from '../files/move-and-remove.ts'
import type { VideoLook } from '../making/process/look-at-video.ts'
import { forgetSteps } from '../runner/forget-steps.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { videoBytes } from '../steps/media-steps/uploaded/chosen-video.ts'
import { writeManualRecord } from './manual-record-file.ts'
import {
  DONE,
  FINISHED_ALREADY,
  type Lane,
  NOT_NOW,
  type OpenPost,
  orRefused,
  refused,
  wordsFor,
} from './open-post.ts'
import type { PostFlow } from './post-flow.ts'

const REFUSE_VIDEO_MS = 90_000

export type UploadDeps = {
  readonly uploadedRecipe: (about: UploadedAbout, account: AiAccount) => Promise<readonly Step[]>
  readonly refuseVideo: VideoLook
}

export function whyNoUpload(post: OpenPost): ManualRefusal | undefined {
  if (post.running) return NOT_NOW
  if (post.finished) return FINISHED_ALREADY
  const taken = uploadedStepIdsTaken(post.base.recipe)
  return taken.length > 0 ? refused(sentenceBy(() => uploadedStepIdsTakenWords(taken))) : undefined
}

export async function uploadedStepsOf(
  { opened, base, account }: Pick<OpenPost, 'opened' | 'base' | 'account'>,
  { uploadedRecipe }: UploadDeps,
): Promise<Lane> {
  const taken = uploadedStepIdsTaken(base.recipe)
  if (taken.length > 0)
    throw new LibraryCacheError(
      sentenceBy(() => uploadedStepIdsTakenWords(taken)),
      false,
    )
  const steps = await uploadedRecipe({ page: opened.pageName, pipeline: opened.pipelineName }, account)
  const read = parseRecipe({ steps: withPipelineNumbers(steps, base.recipe) }, { byHand: true })
  if (read.ok) return { recipe: read.value, steps: manualStepsOf(read.value, account) }
  throw new LibraryCacheError(
    sentence('The steps for the video you uploaded cannot run: {problems}', {
      problems: asSentence(read.problems.join(' ')),
    }),
    false,
  )
}

export async function forgetUploadedWork(postFolder: string): Promise<void> {
  await forgetSteps(postFolder, UPLOADED_FOLDERS)
  for (const folder of UPLOADED_FOLDERS) await remove(join(postFolder, folder))
}

/** Each runs in a turn of the keeper and never rejects. */
export function uploadPresses(flow: PostFlow, deps: UploadDeps) {
  async function uploadVideo(post: OpenPost, source: string): Promise<ManualResult> {
    const refusal = whyNoUpload(post) ?? (await whyNoFile(source))
    if (refusal) return refusal
    const name = basename(source)
    const line = sentence('Looking at {file}: Vellora is checking that it can take your video in.', {
      file: name,
    })
    post.taking = { line, startedAt: flow.now() }
    flow.publish(post)
    const result = await orRefused(sentence('take the video {name} in', { name }), async () => {
      const why = await deps.refuseVideo(source, AbortSignal.timeout(REFUSE_VIDEO_MS))
      if (why !== undefined) return refused(why)
      const lane = await uploadedStepsOf(post, deps)
      return switchLane(post, lane, chooseUploadedVideo(post.record, { source, name }, UPLOADED_FOLDERS))
    })
    post.taking = null
    flow.publish(post)
    return result
  }

  async function makeStepsInstead(post: OpenPost): Promise<ManualResult> {
    if (post.running) return NOT_NOW
    if (!post.record.uploaded) return refused("This Post is made by the Pipeline's steps already.")
    if (post.finished) return FINISHED_ALREADY
    return orRefused("go back to the Pipeline's steps", () =>
      switchLane(post, post.base, backToSteps(post.record)),
    )
  }

  async function switchLane(post: OpenPost, lane: Lane, record: ManualRecord): Promise<ManualResult> {
    await forgetUploadedWork(post.folder)
    if (post.record.uploaded) flow.tellOnline(post, online => online.forgetUpload(post.opened.post))
    await writeManualRecord(post, record)
    post.lane = lane
    post.pendingChange = undefined
    post.halted = undefined
    post.extra = undefined
    post.problem = null
    await flow.advance(post)
    return DONE
  }

  async function labelAiMade(post: OpenPost, aiMadeLabel: boolean): Promise<ManualResult> {
    const { uploaded } = post.record
    if (post.running) return NOT_NOW
    if (!uploaded) return refused("This Post is made by the Pipeline's steps already.")
    return orRefused('keep your choice', async () => {
      await writeManualRecord(post, { ...post.record, uploaded: { ...uploaded, aiMadeLabel } })
      flow.publish(post)
      return DONE
    })
  }

  return { uploadVideo, makeStepsInstead, labelAiMade }
}

async function whyNoFile(source: string): Promise<ManualRefusal | undefined> {
  const name = basename(source)
  if (!isAbsolute(source) || !isUploadableVideo(name)) return refused(NOT_A_VIDEO_WORDS)
  try {
    await videoBytes(source)
    return undefined
  } catch (error) {
    return refused(
      error instanceof PermanentStepFailure
        ? error.message
        : wordsFor(error, sentence('read the video {name}', { name })),
    )
  }
}
