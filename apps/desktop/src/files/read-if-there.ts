import { readFile } from 'node:fs/promises'
import { hasCode } from '../base/error-code.ts'

/** A file's bytes, or `undefined` when the file or its folder does not exist. */
export async function readIfThere(file: string): Promise<Buffer<ArrayBuffer> | undefined> {
  return readFile(file).catch((error: unknown) => {
    if (hasCode(error, 'ENOENT', 'ENOTDIR')) return undefined
    throw error
  })
}
