import type { MakingPost } from '@vellora/records/making/making-post.ts'
import type { StepText } from '@vellora/records/making/step-results.ts'
import type { PostStepsSource } from './post-steps-source.ts'
import { uploadedPostSteps } from './uploaded-steps.ts'

type PostVersion = Pick<MakingPost, 'postId' | 'version'>

export type EditedStep = {
  readonly id: string
  /** It is a step of an uploaded video. */
  readonly uploaded: boolean
  readonly text: StepText
}

/** What a person does between two steps, kept online for whoever carries the Post on. */
export type ByHandOnline = {
  readonly keepEdit: (post: PostVersion, edited: EditedStep) => Promise<void>
  readonly forgetUpload: (post: PostVersion) => Promise<void>
}

export function byHandOnline(source: PostStepsSource): ByHandOnline {
  const uploadedSteps = uploadedPostSteps(source)
  return {
    async keepEdit({ postId, version }, { id, uploaded, text }) {
      const steps = uploaded ? uploadedSteps : source
      const kept = (await steps.read(postId, version)).find(({ step }) => step === id)
      if (!kept) return
      const { step, savedAt: _, ...result } = kept
      // What was made after it was made from the old words.
      await steps.forgetFrom(postId, version, result.position + 1)
      await steps.save(postId, version, step, { ...result, text })
    },
    forgetUpload: ({ postId, version }) => uploadedSteps.forgetFrom(postId, version, 0),
  }
}
