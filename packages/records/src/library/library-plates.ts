import { textStart } from '../core/cut-text.ts'
import { oneLine } from '../core/line-fitting.ts'
import { EVERY_HIDDEN_CHARACTER } from '../people/page.ts'
import { ASSET_NAME_MAX, type LibraryFolder } from './library.ts'
import type { LibraryView } from './library-view.ts'

/** The Folder that a Post's plates are saved in. */
export const PLATES_FOLDER_NAME = 'Plates'

const PLATE_FILE = /\.(?:png|jpe?g|webp)$/i
const BETWEEN = ', '

export type PlateFile = { readonly fileName: string; readonly size: number }

export function isPlateFile(fileName: string): boolean {
  return PLATE_FILE.test(fileName)
}

export function platesFolderOf(folders: readonly LibraryFolder[]): LibraryFolder | undefined {
  return folders.find(
    ({ name, isBrand, parentId }) =>
      !isBrand && parentId === undefined && name.toLowerCase() === PLATES_FOLDER_NAME.toLowerCase(),
  )
}

/** A plate's name in the Library: its Post's title and its file name, the latter kept whole. */
export function plateAssetName(postTitle: string, fileName: string): string {
  const file = textEnd(plain(fileName), ASSET_NAME_MAX)
  const room = Math.max(0, ASSET_NAME_MAX - file.length - BETWEEN.length)
  const title = textStart(plain(postTitle), room).trim()
  return title === '' ? file : title + BETWEEN + file
}

/** The plates of a Post that the Library does not have yet, with their names there. */
export function platesToSave<Plate extends PlateFile>(
  { folders, assets }: Pick<LibraryView, 'folders' | 'assets'>,
  post: { readonly id: string; readonly title: string },
  plates: readonly Plate[],
): readonly (Plate & { readonly name: string })[] {
  const folder = platesFolderOf(folders)
  const saved = new Set(
    assets
      .filter(({ folderId, savedFromPost }) => folderId === folder?.id && savedFromPost === post.id)
      .map(savedKey),
  )
  return plates
    .filter(({ fileName, size }) => isPlateFile(fileName) && size > 0)
    .map(plate => ({ ...plate, name: plateAssetName(post.title, plate.fileName) }))
    .filter(plate => !saved.has(savedKey(plate)))
}

function savedKey({ size, name }: { readonly size: number; readonly name: string }): string {
  return `${size} ${name}`
}

function plain(text: string): string {
  return oneLine(text.replace(EVERY_HIDDEN_CHARACTER, ' ').replace(/[/\\]/g, ' '))
}

/** The last part of a text, without the half of a character that the cut would leave. */
function textEnd(text: string, most: number): string {
  const end = text.slice(-most)
  return end.length < text.length ? end.replace(/^[\uDC00-\uDFFF]/, '') : end
}
