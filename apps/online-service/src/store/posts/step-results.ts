import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { mayBePaid } from '@vellora/records/making/step-orders.ts'
import type { SavedStep } from '@vellora/records/making/step-results.ts'
import type { Store } from '../database.ts'
import { storedFiles } from '../files.ts'
import { recipeInUse } from './clips.ts'
import { type Post, stepFiles, stepResults, versionInMaking } from './posts.ts'

/** How the steps of a Version ended, in the Recipe's order, with the paid orders that this person placed for them. */
export function savedSteps(
  store: Store,
  postId: string,
  version: number,
  personId?: string,
): readonly SavedStep[] {
  return store.list(stepResults, { postId, version }, 'position, stepId').map(row => {
    const { orders, orderedBy, ...result } = row.result
    const isTheirs = orders && orderedBy === personId
    return { ...result, ...(isTheirs && { orders }), step: row.stepId, savedAt: row.savedAt }
  })
}

/** The Recipe's steps for which something was ordered in the making under way, and may be paid. */
export function orderedSteps(store: Store, { id: postId, pipelineId }: Post, personId: string) {
  const results = store.list(stepResults, { postId, version: versionInMaking(store, postId) })
  const steps = (recipeInUse(store, pipelineId)?.steps ?? []).map(fieldsOf)
  return steps.flatMap(({ id, name }, place) => {
    const { position, result } = results.find(({ stepId }) => stepId === id) ?? {}
    if (!result?.orders || !mayBePaid(result.orders)) return []
    // One that the Recipe moved since comes after other steps than it was ordered with.
    return [{ name, yours: result.orderedBy === personId, place: position === place ? place : undefined }]
  })
}

/** The files that the steps of a Version left online, each whole. */
export function stepFilesOf(store: Store, postId: string, version: number) {
  return store.list(stepFiles, { postId, version }, 'stepId, path').flatMap(file => {
    const stored = store.find(storedFiles, { id: file.fileId })
    return stored ? [{ ...file, size: stored.size }] : []
  })
}
