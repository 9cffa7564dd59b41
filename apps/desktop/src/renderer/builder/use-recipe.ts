/*
 * Reads a Pipeline's Recipe and turns the steps of its current version into rows. A version that
 * was just saved can take the place of the read one, and the rows follow, as they are made from
 * the same local copy.
 */
import type { PipelineRecipe, SavedRecipeVersion } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import { useMemo } from 'react'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { useRead } from '../kit/state/use-read.ts'
import { type RecipeStepRow, recipeStepRows } from '../logic/pipelines/recipe-steps.ts'
import { PIPELINES_CHANGED } from '../shared/change-notices.ts'
import type { NotReady } from './use-pipeline-settings.ts'

export type ReadyRecipe = PipelineRecipe & {
  readonly phase: 'ready'
  /** `undefined` while the Pipeline has no Recipe. */
  readonly rows: readonly RecipeStepRow[] | undefined
  readonly reload: () => void
  /** Shows a version that was just saved, until the next read. */
  readonly showSaved: (version: SavedRecipeVersion) => void
}

export type RecipeReader = NotReady | ReadyRecipe

export function useRecipe(pageId: string, pipelineId: string): RecipeReader {
  const read = useRead(() => window.vellora.pipelines.recipe(pageId, pipelineId), `${pageId}/${pipelineId}`, {
    refreshOnFocus: true,
    refreshOn: PIPELINES_CHANGED,
  })
  // Called before the check of the phase, since hooks can't come after an early return; null
  // stands in until there is a value.
  const [current, showSaved] = useLocalCopy(read.phase === 'ready' ? read.value.current : null)
  const rows = useMemo(() => (current ? recipeStepRows(current.steps) : undefined), [current])
  if (read.phase !== 'ready') return read
  // The order matters: current comes after the spread, so the local copy wins over the version in
  // the read.
  return { ...read.value, phase: 'ready', current, rows, reload: read.reload, showSaved }
}
