/*
 * Looks for a file in folders whose names are not known beforehand, such as one per version. The
 * steps widen the root into a list of folders, each is tried for the file, and the latest
 * modification time wins. Folders or files that can't be read drop out without an error.
 */
import { readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'

/** The newest copy of a file in the folders that some steps below a root reach; "*" is every entry. */
export async function findInVersionFolders(
  root: string,
  fileName: string,
  under: readonly string[] = ['*'],
): Promise<string | undefined> {
  const folders = await foldersUnder(root, under)
  const copies = await Promise.all(folders.map(folder => copyAt(join(folder, fileName))))
  // On equal times the greater path in string order wins, so "1.9" comes before "1.10".
  return copies
    .filter(copy => copy !== undefined)
    .sort((first, second) => second.modified - first.modified || (first.file < second.file ? 1 : -1))[0]?.file
}

async function foldersUnder(root: string, steps: readonly string[]): Promise<readonly string[]> {
  let folders: readonly string[] = [root]
  for (const step of steps) {
    folders =
      step === '*'
        ? (await Promise.all(folders.map(entriesOf))).flat()
        : folders.map(folder => join(folder, step))
  }
  return folders
}

async function entriesOf(folder: string): Promise<readonly string[]> {
  const names = await readdir(folder).catch(() => [])
  return names.map(name => join(folder, name))
}

async function copyAt(file: string) {
  const entry = await stat(file).catch(() => undefined)
  return entry?.isFile() ? { file, modified: entry.mtimeMs } : undefined
}
