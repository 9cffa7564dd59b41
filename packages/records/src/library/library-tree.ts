import { t } from '../core/words.ts'
import type { LibraryFolder } from './library.ts'

/** The deepest level at which a Folder may be. */
export const FOLDER_DEPTH_MAX = 5

export const FOLDER_GONE = 'That Folder is not in the Library any more.'

const PLACE_TEXTS: ReadonlyMap<string, string> = new Map([
  ['not_found', FOLDER_GONE],
  ['brand', 'The Brand folder stays at the top of the Library and holds no other Folder.'],
  ['loop', "A Folder can't go inside itself or a Folder inside it."],
  ['too_deep', 'Folders go up to {most} deep, and this one would go deeper.'],
  ['name_taken', 'A Folder there already has that name.'],
])

export type FolderTreeRow = {
  readonly folder: LibraryFolder
  /** How deep it is, 0 at the top. */
  readonly depth: number
}

type Folders = readonly LibraryFolder[]

export function parentOf(folders: Folders, { parentId }: LibraryFolder): LibraryFolder | undefined {
  return parentId === undefined ? undefined : folders.find(({ id }) => id === parentId)
}

/** The Folders right inside one; with null those at the top, where lost ones show up too. */
export function foldersIn(folders: Folders, parentId: string | null): Folders {
  if (parentId !== null)
    return folders.filter(folder => folder.parentId === parentId && folder.id !== parentId)
  const ids = new Set(folders.map(({ id }) => id))
  return folders.filter(folder => folder.parentId === undefined || !ids.has(folder.parentId))
}

/** The Folders from the top down to one. */
export function folderPath(folders: Folders, folderId: string): Folders {
  const path: LibraryFolder[] = []
  let folder = folders.find(({ id }) => id === folderId)
  while (folder && !path.includes(folder)) {
    path.unshift(folder)
    folder = parentOf(folders, folder)
  }
  return path
}

export function folderPathName(folders: Folders, folderId: string): string {
  return folderPath(folders, folderId)
    .map(({ name }) => name)
    .join('/')
}

/** The ids of a Folder and of all Folders inside it, however deep. */
export function folderAndInside(folders: Folders, folderId: string): ReadonlySet<string> {
  const inside = new Set([folderId])
  for (const parentId of inside) {
    for (const { id } of foldersIn(folders, parentId)) inside.add(id)
  }
  return inside
}

/** All Folders as a tree is drawn, the Brand folder first. */
export function folderTreeRows(folders: Folders): readonly FolderTreeRow[] {
  const rows = new Map<string, FolderTreeRow>()
  const waiting = rowsIn(folders, null, 0)
  for (let row = waiting.pop(); row; row = waiting.pop()) {
    const { id } = row.folder
    if (rows.has(id)) continue
    rows.set(id, row)
    for (const inside of rowsIn(folders, id, row.depth + 1)) waiting.push(inside)
  }
  return [...rows.values()]
}

/** Why a Folder can't go where it was to go; `undefined` for a rule that isn't about its place. */
export function folderPlaceProblemText(rule: string): string | undefined {
  const text = PLACE_TEXTS.get(rule)
  return text === undefined ? undefined : t(text, { most: FOLDER_DEPTH_MAX })
}

/** Why a Folder cannot lie under `parentId` (null: the top). `folderId` is absent for a new Folder. */
export function checkFolderPlace(
  folders: Folders,
  { folderId, parentId }: { readonly folderId?: string; readonly parentId: string | null },
): 'not_found' | 'brand' | 'loop' | 'too_deep' | null {
  const moving = folders.find(({ id }) => id === folderId)
  if (folderId !== undefined && !moving) return 'not_found'
  if (parentId === null) return null
  if (moving?.isBrand) return 'brand'
  const above = folderPath(folders, parentId)
  if (above.length === 0) return 'not_found'
  if (above.at(-1)?.isBrand) return 'brand'
  if (moving && above.includes(moving)) return 'loop'
  const height = moving ? folderHeight(folders, moving.id) : 1
  return above.length + height > FOLDER_DEPTH_MAX ? 'too_deep' : null
}

/** The levels from a Folder down to the deepest one inside it, itself included. */
export function folderHeight(folders: Folders, folderId: string): number {
  const depths = Array.from(folderAndInside(folders, folderId), id => folderPath(folders, id).length)
  return Math.max(...depths) - Math.min(...depths) + 1
}

/** The Folder of that name right inside `parentId`; case does not count. */
export function folderNamedIn(
  folders: Folders,
  parentId: string | null,
  name: string,
): LibraryFolder | undefined {
  return foldersIn(folders, parentId).find(folder => folder.name.toLowerCase() === name.toLowerCase())
}

/** One level's rows, the last first. */
function rowsIn(folders: Folders, parentId: string | null, depth: number): FolderTreeRow[] {
  return foldersIn(folders, parentId)
    .toSorted((one, other) => Number(other.isBrand) - Number(one.isBrand))
    .map(folder => ({ folder, depth }))
    .reverse()
}
