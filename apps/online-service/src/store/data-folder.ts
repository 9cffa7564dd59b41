import { mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** Where each kind of data lies. */
export type DataFolder = {
  readonly database: string
  readonly settings: string
  readonly outbox: string
  readonly files: string
}

export function openDataFolder(folder: string): DataFolder {
  const inside = (name: string) => join(folder, name)
  const outbox = inside('outbox')
  const files = inside('files')
  for (const path of [folder, outbox, files]) mkdirSync(path, { recursive: true })
  return { database: inside('service.sqlite'), settings: inside('settings.json'), outbox, files }
}

/** Writes a file so that it is there whole or not at all. */
export function writeWhole(path: string, content: string | Uint8Array): void {
  const half = `${path}.half`
  try {
    writeFileSync(half, content, { flush: true })
    renameSync(half, path)
  } catch (error) {
    rmSync(half, { force: true })
    throw error
  }
}
