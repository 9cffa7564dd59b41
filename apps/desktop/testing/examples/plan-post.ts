/*
 * Puts into the service what a Post needs before it can be made, in the order in which the ids are
 * needed: channels, Pipeline, Recipe version, library folders with their links, and last the Post.
 */
import type { Service } from '@vellora/online-service/base/service-context.ts'
import { addChannel } from '@vellora/online-service/domain/channels.ts'
import { addAsset, addFolder, foldersOf, setLinks } from '@vellora/online-service/domain/library.ts'
import { addPipeline, addRecipeVersion } from '@vellora/online-service/domain/pipelines.ts'
import { addPost } from '@vellora/online-service/domain/posts/post-slots.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import type { ExamplePipeline, LibraryFile } from './set-up.ts'

/** Adds a live Pipeline with one unclaimed Post for tomorrow, and returns the Post's id. */
export function planPost(service: Service, pageId: string, personId: string, given: ExamplePipeline): string {
  const { example, recipe, library = {} } = given
  const isFilm = given.pipeline.format === 'film'
  // The default holds only where no platforms are given; an empty list stays empty and gives no
  // channels.
  const { platforms = isFilm ? ['youtube', 'x'] : ['instagram', 'facebook'] } = given
  const channels = platforms.map(platform => addChannel(service, { pageId, platform, name: 'Hollow Bakery' }))
  const channelIds = channels.map(({ id }) => id)
  // The example's own fields are spread last, so they win over the ones set here.
  const pipeline = addPipeline(service, { pageId, state: 'live', channelIds, ...given.pipeline })
  const { steps, blueprint = null } = recipe
  addRecipeVersion(service, { pipelineId: pipeline.id, example, steps, blueprint })
  const links = Object.entries(library).map(([name, files]) => ({
    folderId: fillFolder(service, { pageId, addedBy: personId }, name, files),
  }))
  setLinks(service.store, pipeline.id, links)
  // A day ahead by the service's clock, which need not be that of the machine.
  return addPost(service, pipeline, { slotAt: new Date(service.now() + DAY_MS).toISOString() }).id
}

function fillFolder(
  service: Service,
  owner: { readonly pageId: string; readonly addedBy: string },
  folderName: string,
  files: readonly LibraryFile[],
): string {
  const { store } = service
  // A folder of that name on the page is used again, so planning twice adds the files to it a
  // second time.
  const { id: folderId } =
    foldersOf(store, owner.pageId).find(({ name }) => name === folderName) ??
    addFolder(store, owner.pageId, folderName)
  for (const { name, type, bytes } of files) {
    // The bytes are stored first because the asset refers to them by the id this returns.
    const { id: fileId } = service.files.add(bytes, 'application/octet-stream')
    addAsset(service, { ...owner, folderId, name, type, size: bytes.length, fileId })
  }
  return folderId
}
