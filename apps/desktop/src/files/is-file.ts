import { statSync } from 'node:fs'
import { stat } from 'node:fs/promises'

/** Whether a path names a file that is there; links are followed, and trouble of any kind says no. */
export function isFile(path: string): boolean {
  try {
    return statSync(path).isFile()
  } catch {
    return false
  }
}

/** The same without holding up the process: a long search path can take seconds on a guarded computer. */
export async function isFileOnDisk(path: string): Promise<boolean> {
  return stat(path).then(
    entry => entry.isFile(),
    () => false,
  )
}
