import { readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import {
  isPlateFile,
  PLATES_FOLDER_NAME,
  type PlateFile,
  platesFolderOf,
  platesToSave,
} from '@vellora/records/library/library-plates.ts'
import { isOverRoom, overRoomReason } from '@vellora/records/library/library-room.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { hasCode } from '../../../base/error-code.ts'
import { messageOf } from '../../../base/error-message.ts'
import type { LibraryViewSource } from '../../../library-cache/library-source.ts'
import { LibraryCacheError } from '../../../session/library-cache-error.ts'

/** What adds files and Folders to a Page's Library. */
export type PlatesUpload = {
  /** The new Folder's id; `undefined` when a Folder of that name is there already. */
  readonly makeFolder: (pageId: string, name: string) => Promise<string | undefined>
  readonly uploadAsset: (asset: {
    readonly pageId: string
    readonly folderId: string
    readonly name: string
    readonly type: 'image'
    readonly file: string
    readonly savedFromPost: string
    readonly signal: AbortSignal
  }) => Promise<unknown>
}

export type PlatesLibrary = { readonly library: LibraryViewSource; readonly upload: PlatesUpload }

export type PlatesToSave = {
  readonly pageId: string
  readonly post: { readonly id: string; readonly title: string }
  readonly platesFolder: string
  readonly signal: AbortSignal
}

/** The names that the added plates have in the Library, and how many it had before. */
export type SavedPlates = { readonly saved: readonly string[]; readonly alreadyThere: number }

/** Adds those of a Post's plates to the Library's Plates Folder that it does not have from this Post. */
export async function savePlatesToLibrary(
  { library, upload }: PlatesLibrary,
  { pageId, post, platesFolder, signal }: PlatesToSave,
): Promise<SavedPlates> {
  const plates = await platesOnThisComputer(platesFolder)
  if (plates.length === 0) return { saved: [], alreadyThere: 0 }
  const view = await library.view(pageId)
  const missing = platesToSave(view, post, plates)
  const alreadyThere = plates.filter(({ size }) => size > 0).length - missing.length
  if (missing.length === 0) return { saved: [], alreadyThere }
  if (isOverRoom(view.room)) {
    throw new LibraryCacheError(
      sentence('{reason} The plates were not saved.', { reason: asSentence(overRoomReason(view.room)) }),
      false,
    )
  }
  const folderId = await platesFolderId({ library, upload }, pageId, view)
  const saved: string[] = []
  for (const { name, fileName } of missing) {
    signal.throwIfAborted()
    const file = join(platesFolder, fileName)
    const asset = { pageId, folderId, name, type: 'image', file, savedFromPost: post.id, signal } as const
    await upload.uploadAsset(asset)
    saved.push(name)
  }
  return { saved, alreadyThere }
}

export async function platesOnThisComputer(folder: string): Promise<readonly PlateFile[]> {
  const names = await readdir(folder).catch((error: unknown) => {
    if (hasCode(error, 'ENOENT')) return []
    const why = messageOf(error)
    throw new LibraryCacheError(
      sentence("Vellora could not read the folder of the Post's plates to save them to the Library: {why}", {
        why,
      }),
      false,
    )
  })
  const plates: PlateFile[] = []
  for (const fileName of names.filter(isPlateFile).toSorted()) {
    const found = await stat(join(folder, fileName)).catch(() => undefined)
    if (found?.isFile()) plates.push({ fileName, size: found.size })
  }
  return plates
}

async function platesFolderId(
  { library, upload }: PlatesLibrary,
  pageId: string,
  { folders }: LibraryView,
): Promise<string> {
  const there = platesFolderOf(folders)?.id ?? (await upload.makeFolder(pageId, PLATES_FOLDER_NAME))
  // Somebody else made it meanwhile.
  const id = there ?? platesFolderOf((await library.view(pageId)).folders)?.id
  if (id !== undefined) return id
  throw new LibraryCacheError(
    'The Library has a Folder called Plates that Vellora cannot save plates to.',
    false,
  )
}
