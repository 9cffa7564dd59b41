import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { THUMBNAIL_MAX_BYTES, thumbnailStore } from './thumbnail-store.ts'

const picture = (head: string, size: number) => Buffer.from(head.padEnd(size, '\0'), 'latin1')

test.each([
  ['a1', picture('RIFF\n\0\0\0WEBP', THUMBNAIL_MAX_BYTES), 'data:image/webp;base64'],
  ['a1', picture('\xff\xd8\xff', 4), 'data:image/jpeg;base64'],
  ['a1', picture('RIFF\0\0\0\0WEBP', THUMBNAIL_MAX_BYTES + 1), undefined],
  ['a1', picture('RIFF\0\0\0\0WEBP', 12), undefined],
  ['a1', picture('\x89PNG', 100), undefined],
  ['../a1', picture('\xff\xd8\xff', 4), undefined],
])('only a small WebP or JPEG is kept, and only under an id (%#)', async (assetId, bytes, kind) => {
  const folder = mkdtempSync(join(tmpdir(), 'vellora-thumbnails-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const store = thumbnailStore(folder)
  expect(await store.keep('p1', assetId, bytes)).toBe(kind !== undefined)
  expect((await store.read('p1', assetId))?.split(',')[0]).toBe(kind)
})
