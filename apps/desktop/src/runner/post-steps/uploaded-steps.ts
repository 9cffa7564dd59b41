import { savedUploadedSteps, UPLOADED_FROM } from '@vellora/records/making/uploaded-steps.ts'
import type { PostStepsSource } from './post-steps-source.ts'

/** Keeps the steps of an uploaded video online beside those of the Recipe. */
export function uploadedPostSteps({ save, read, forgetFrom }: PostStepsSource): PostStepsSource {
  return {
    save: (postId, version, stepId, result) =>
      save(postId, version, stepId, { ...result, position: UPLOADED_FROM + result.position }),
    read: async (postId, version) => savedUploadedSteps(await read(postId, version)),
    forgetFrom: (postId, version, position) => forgetFrom(postId, version, UPLOADED_FROM + position),
  }
}
