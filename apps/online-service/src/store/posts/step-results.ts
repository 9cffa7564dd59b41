import type { SavedStep } from '@vellora/records/making/step-results.ts'
import type { Store } from '../database.ts'
import { storedFiles } from '../files.ts'
import { stepFiles, stepResults } from './posts.ts'

/** How the steps of a Version ended, in the Recipe's order. */
export function savedSteps(store: Store, postId: string, version: number): readonly SavedStep[] {
  return store
    .list(stepResults, { postId, version }, 'position, stepId')
    .map(({ stepId, result, savedAt }) => ({ ...result, step: stepId, savedAt }))
}

/** The files that the steps of a Version left online, each whole. */
export function stepFilesOf(store: Store, postId: string, version: number) {
  return store.list(stepFiles, { postId, version }, 'stepId, path').flatMap(file => {
    const stored = store.find(storedFiles, { id: file.fileId })
    return stored ? [{ ...file, size: stored.size }] : []
  })
}
