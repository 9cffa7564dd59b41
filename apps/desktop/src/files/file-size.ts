import { stat } from 'node:fs/promises'
import { hasCode } from '../base/error-code.ts'

/** A regular file's size in bytes, or `undefined` when there is no such file. Other errors are thrown. */
export async function sizeIfThere(file: string): Promise<number | undefined> {
  try {
    const found = await stat(file)
    return found.isFile() ? found.size : undefined
  } catch (error) {
    if (hasCode(error, 'ENOENT', 'ENOTDIR')) return undefined
    throw error
  }
}
