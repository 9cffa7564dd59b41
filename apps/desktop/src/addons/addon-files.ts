import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { sizeOf } from '../first-use/file-facts.ts'

/** The size of all files under a folder. What cannot be read counts as 0. */
export async function folderBytes(folder: string): Promise<number> {
  let bytes = 0
  for (const entry of await readdir(folder, { withFileTypes: true }).catch(() => [])) {
    const path = join(folder, entry.name)
    if (entry.isDirectory()) bytes += await folderBytes(path)
    else if (entry.isFile()) bytes += (await sizeOf(path).catch(() => 0)) ?? 0
  }
  return bytes
}
