import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { RowOf, Store } from '../../base/database.ts'
import type { Service } from '../../base/service-context.ts'
import { recipeInUse } from './clips.ts'
import { posts, stepFiles, stepResults, versionFiles } from './posts.ts'

/** Forgets how the steps of a Version ended, from a place in the Recipe on, and the files that they left. */
export function forgetSteps(service: Service, postId: string, version: number, from = 0): void {
  const { store } = service
  for (const { stepId, position } of store.list(stepResults, { postId, version })) {
    if (position >= from) store.remove(stepResults, { postId, version, stepId })
  }
  // A step that was cut off left files, but never reported how it ended.
  const earlier = recipeOf(store, postId).slice(0, from)
  for (const { stepId } of store.list(stepFiles, { postId, version })) {
    if (!earlier.includes(stepId)) dropStepFiles(service, { postId, version, stepId })
  }
}

/** The ids of the steps by which a Post is made. */
function recipeOf(store: Store, postId: string): readonly unknown[] {
  const post = store.find(posts, { id: postId })
  const recipe = post && recipeInUse(store, post.pipelineId)
  return (recipe?.steps ?? []).map(step => fieldsOf(step).id)
}

export function dropStepFiles(
  service: Service,
  which: {
    readonly postId: string
    readonly version?: number
    readonly stepId?: string
    readonly path?: string
  },
): void {
  const dropped = service.store.list(stepFiles, which)
  service.store.remove(stepFiles, which)
  for (const { fileId } of dropped) dropUnused(service, fileId)
}

/** Takes the files of a Page's Posts away, before their rows go. */
export function dropPageFiles(service: Service, pageId: string): void {
  const { store, files } = service
  for (const { id: postId } of store.list(posts, { pageId })) {
    const rows = [...store.list(versionFiles, { postId }), ...store.list(stepFiles, { postId })]
    for (const fileId of new Set(rows.map(row => row.fileId))) files.remove(fileId)
  }
}

/** Puts a file in its place in a Version, in place of the one that was there. */
export function setVersionFile(
  service: Service,
  place: Omit<RowOf<typeof versionFiles>, 'fileId' | 'says'>,
  fileId: string,
  says: string | null = null,
): void {
  const before = service.store.find(versionFiles, place)
  service.store.remove(versionFiles, place)
  service.store.insert(versionFiles, { ...place, fileId, says })
  if (before && before.fileId !== fileId) dropUnused(service, before.fileId)
}

export function dropVersionFile(service: Service, file: RowOf<typeof versionFiles>): void {
  service.store.remove(versionFiles, file)
  dropUnused(service, file.fileId)
}

/** A step's video may be the Version's too. */
function dropUnused({ store, files }: Service, fileId: string): void {
  if (store.count(versionFiles, { fileId }) + store.count(stepFiles, { fileId }) === 0) files.remove(fileId)
}
