import { mayBePaid } from '@vellora/records/making/step-orders.ts'
import type { SavedStep } from '@vellora/records/making/step-results.ts'
import type { Store } from '../database.ts'
import { storedFiles } from '../files.ts'
import { stepFiles, stepResults } from './posts.ts'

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

/** The unfinished steps of a Version for which something was ordered, and may be paid. */
export function orderedSteps(store: Store, postId: string, version: number) {
  return store
    .list(stepResults, { postId, version })
    .flatMap(({ stepId, result: { orders, orderedBy } }) =>
      orders && mayBePaid(orders) ? [{ stepId, orderedBy }] : [],
    )
}

/** The files that the steps of a Version left online, each whole. */
export function stepFilesOf(store: Store, postId: string, version: number) {
  return store.list(stepFiles, { postId, version }, 'stepId, path').flatMap(file => {
    const stored = store.find(storedFiles, { id: file.fileId })
    return stored ? [{ ...file, size: stored.size }] : []
  })
}
