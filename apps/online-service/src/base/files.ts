import { randomUUID } from 'node:crypto'
import { closeSync, linkSync, openSync, readSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { writeWhole } from './data-folder.ts'
import { type RowOf, type Store, table } from './database.ts'
import type { LinkHolder, SignedLink, SignedLinks } from './signed-links.ts'

/** Files of any size; an upload's file is there from its first part on, and listed here once it is whole. */
export const storedFiles = table('storedFiles', { id: 'text', type: 'text', size: 'number' })
export type StoredFile = RowOf<typeof storedFiles>

export const FILE_TABLES = `
  CREATE TABLE storedFiles (id TEXT PRIMARY KEY, type TEXT NOT NULL, size INTEGER NOT NULL) STRICT;
`

export type Files = {
  add(bytes: Uint8Array, type: string): StoredFile
  /** Takes no time and no space: stored files never change, so the copy is a hard link. */
  copy(id: string): StoredFile
  find(id: string): StoredFile | undefined
  pathOf(id: string): string
  /** The first bytes of a file, by which its kind is known. */
  start(id: string, most: number): Uint8Array
  /** An address that opens the file for a while, in ranges, without a token. */
  link(id: string, lastsMs: number, holder: LinkHolder): SignedLink
  remove(id: string): void
}

export function createFiles(folder: string, store: Store, links: SignedLinks): Files {
  const pathOf = (id: string) => join(folder, id)
  const removeOnRollback = (id: string) => store.onRollback(() => rmSync(pathOf(id), { force: true }))

  return {
    pathOf,
    start(id, most) {
      const file = openSync(pathOf(id), 'r')
      try {
        const bytes = new Uint8Array(most)
        return bytes.subarray(0, readSync(file, bytes, 0, most, 0))
      } finally {
        closeSync(file)
      }
    },
    add(bytes, type) {
      const file = { id: randomUUID(), type, size: bytes.length }
      removeOnRollback(file.id)
      writeWhole(pathOf(file.id), bytes)
      store.insert(storedFiles, file)
      return file
    },
    copy(id) {
      const original = store.find(storedFiles, { id })
      if (!original) throw new Error(`No file is stored as ${id}.`)
      const file = { ...original, id: randomUUID() }
      removeOnRollback(file.id)
      linkSync(pathOf(id), pathOf(file.id))
      store.insert(storedFiles, file)
      return file
    },
    link: (id, lastsMs, holder) => links.sign(`/storage/files/${id}`, lastsMs, holder),
    find: id => store.find(storedFiles, { id }),
    remove(id) {
      if (store.remove(storedFiles, { id }) > 0) store.afterCommit(() => rmSync(pathOf(id), { force: true }))
    },
  }
}
