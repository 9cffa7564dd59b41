import { sentence } from '@vellora/records/core/sentence.ts'
import type { FilingFolder } from '@vellora/records/library/filing-plan.ts'
import type { LibraryFolder } from '@vellora/records/library/library.ts'
import { folderNamedIn, folderPath } from '@vellora/records/library/library-tree.ts'
import type { LibraryViewSource } from '../library-cache/library-source.ts'
import type { LibraryUpload } from '../library-cache/library-upload.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'

export type FilingFoldersDeps = { readonly library: LibraryViewSource; readonly upload: LibraryUpload }

/** The Folders of a Page as one filing knows, finds and makes them. */
export function filingFolders(
  { library, upload }: FilingFoldersDeps,
  pageId: string,
  read: readonly LibraryFolder[],
) {
  const known = [...read]
  const made: string[] = []
  let readAgain: readonly LibraryFolder[] | undefined

  async function folderNamed(parentId: string | undefined, name: string): Promise<LibraryFolder> {
    const there = folderNamedIn(known, parentId ?? null, name)
    if (there) return there
    const fresh = await upload.makeFolder(pageId, name, parentId)
    const folder = fresh
      ? { id: fresh.id, pageId, name, isBrand: false, ...(parentId !== undefined && { parentId }) }
      : await madeMeanwhile(parentId, name)
    if (fresh) made.push(fresh.id)
    known.push(folder)
    return folder
  }

  async function madeMeanwhile(parentId: string | undefined, name: string): Promise<LibraryFolder> {
    readAgain ??= (await library.view(pageId)).folders
    const folder = folderNamedIn(readAgain, parentId ?? null, name)
    if (folder) return folder
    throw new LibraryCacheError(
      sentence('Vellora could not make the {file} Folder in the Library.', { file: name }),
      true,
    )
  }

  async function pathTo(folder: FilingFolder): Promise<readonly LibraryFolder[]> {
    if ('id' in folder) return known.filter(({ id }) => id === folder.id)
    const path: LibraryFolder[] = []
    for (const name of folder.newPath) path.push(await folderNamed(path.at(-1)?.id, name))
    return path
  }

  return {
    known: (): readonly LibraryFolder[] => known,
    /** Ids, in the order they were made. */
    made: (): readonly string[] => made,

    /** The Asset goes `into` the innermost Folder of a new path; the person is `shown` the outermost. */
    async folderFor(folder: FilingFolder) {
      const path = await pathTo(folder)
      const [outer, inner] = [path[0], path.at(-1)]
      if (!outer || !inner)
        throw new LibraryCacheError('Vellora could not tell which Folder to file into.', true)
      return {
        into: inner.id,
        shown: { folderId: outer.id, folderName: outer.name, newFolder: made.includes(outer.id) },
      }
    },

    /** Splits the Folders that were made by whether one of `filled` lies in or below them. */
    madeByUse(filled: ReadonlySet<string>) {
      const onPaths = new Set(
        [...filled].flatMap(folderId => folderPath(known, folderId).map(({ id }) => id)),
      )
      return { used: made.filter(id => onPaths.has(id)), unused: made.filter(id => !onPaths.has(id)) }
    },
  }
}
