import type { UploadDeps } from './uploaded-video.ts'

/** The steps for an uploaded video, with the numbers of the sample files that Vellora carries. */
export const bundledUploadedRecipe: UploadDeps['uploadedRecipe'] = async (about, account) => {
  const recipes = await import('@vellora/examples/bundled-recipes.ts')
  return recipes.bundledUploadedRecipe(about, account === 'claude').steps
}
