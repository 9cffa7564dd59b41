import { statSync } from 'node:fs'
import { stat } from 'node:fs/promises'

/** Whether a path is an existing file. Follows links, and returns false on any error. */
export function isFile(path: string): boolean {
  try {
    return statSync(path).isFile()
  } catch {
    return false
  }
}

/** `isFile` without blocking: searching a long PATH can take seconds under a virus scanner. */
export async function isFileOnDisk(path: string): Promise<boolean> {
  return stat(path).then(
    entry => entry.isFile(),
    () => false,
  )
}
