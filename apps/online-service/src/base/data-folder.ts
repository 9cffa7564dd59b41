import { mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** Where each kind of data lies. */
export type DataFolder = {
  readonly database: string
  readonly settings: string
  readonly port: string
  readonly certificate: string
  readonly outbox: string
  readonly files: string
  /** Files that the database did not list, in a folder for each day on which some were found. */
  readonly aside: string
  /** Plays the plates repository: Grok's requests, and the plates that somebody drops beside them. */
  readonly plates: string
}

export function openDataFolder(folder: string): DataFolder {
  const inside = (name: string) => join(folder, name)
  const outbox = inside('outbox')
  const files = inside('files')
  const aside = inside('set aside')
  const plates = inside('plates')
  for (const path of [folder, outbox, files, aside, plates]) mkdirSync(path, { recursive: true })
  return {
    database: inside('service.sqlite'),
    settings: inside('settings.json'),
    port: inside('port'),
    certificate: inside('certificate.pem'),
    outbox,
    files,
    aside,
    plates,
  }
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
