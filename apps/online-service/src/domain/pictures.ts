import { randomUUID } from 'node:crypto'
import type { CheckResult } from '@vellora/records/core/parsed.ts'
import type { LogoProblem } from '@vellora/records/people/page-logo.ts'
import { type Store, table } from '../base/database.ts'
import { Refusal } from '../base/refusal.ts'

/** More than a picture may have, so that one that is too large is told so by its own rule. */
export const PICTURE_BODY_MAX = 16 * 1024 * 1024

/** Logos and photos: one small PNG for each Page and person. */
const pictures = table('pictures', { ownerId: 'text', id: 'text', bytes: 'bytes' })

export const PICTURE_TABLES = `
  CREATE TABLE pictures (ownerId TEXT PRIMARY KEY, id TEXT NOT NULL, bytes BLOB NOT NULL) STRICT;
`

export function validPicture(checked: CheckResult<unknown, LogoProblem>): void {
  if (checked.ok) return
  const [problem] = checked.problems
  throw new Refusal(problem?.rule === 'too_large' ? 413 : 400, { error: 'invalid', problem })
}

/** Each new picture has a new id, so that nobody shows the old one from a cache. The owner's row names it. */
export function savePicture(store: Store, ownerId: string, bytes: Uint8Array): string {
  const id = randomUUID()
  store.remove(pictures, { ownerId })
  store.insert(pictures, { ownerId, id, bytes })
  return id
}

export function pictureOf(store: Store, ownerId: string, id: string): Uint8Array | undefined {
  return store.find(pictures, { ownerId, id })?.bytes
}

export function removePicture(store: Store, ownerId: string): void {
  store.remove(pictures, { ownerId })
}
