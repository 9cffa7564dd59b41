import { stat } from 'node:fs/promises'

export function folderIsThere(path: string): Promise<boolean> {
  return stat(path).then(
    entry => entry.isDirectory(),
    () => false,
  )
}
