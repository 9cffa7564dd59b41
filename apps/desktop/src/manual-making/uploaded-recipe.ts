import type { UploadDeps } from './uploaded-video.ts'

/** The steps for an uploaded video, with the numbers of the sample files that Vellora carries. */
export const bundledUploadedRecipe: UploadDeps['uploadedRecipe'] = async (about, account) => {
  const [{ hollowfernFiles }, { uploadedVideoRecipe }] = await Promise.all([
    import('@vellora/examples/storybook/sample-files.ts'),
    import('@vellora/examples/uploaded/uploaded-video-recipe.ts'),
  ])
  return uploadedVideoRecipe(hollowfernFiles, { about, canLook: account === 'claude' }).steps
}
