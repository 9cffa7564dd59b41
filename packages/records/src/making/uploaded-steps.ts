import { UPLOADED_FILES, UPLOADED_STEPS } from '../footage/uploaded/uploaded-video.ts'
import type { Step } from '../recipes/recipe.ts'
import { MOST_SAVED_STEPS, type SavedStep } from './step-results.ts'

/**
 * Where the steps of an uploaded video are kept online: after all that a Recipe may have, so that what its own steps
 * made stays beside them. The Recipe's next making forgets them.
 */
export const UPLOADED_FROM = MOST_SAVED_STEPS - 100

/** The kept results of the steps that an uploaded video went through, in their own order. */
export function savedUploadedSteps(saved: readonly SavedStep[]): readonly SavedStep[] {
  return saved.flatMap(result => {
    const position = result.position - UPLOADED_FROM
    return position < 0 ? [] : [{ ...result, position }]
  })
}

/** The steps of an uploaded video as they are kept: whoever carries on may have an AI that looks at its pictures. */
export function uploadedStepsToKeep(steps: readonly Step[]): readonly Step[] {
  const { sheet } = UPLOADED_FILES
  return steps.map(step =>
    step.id === UPLOADED_STEPS.words ? { ...step, reads: [...new Set([...step.reads, sheet])] } : step,
  )
}
