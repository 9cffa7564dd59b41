import { stat, truncate } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { mediaFolder, moving, RUN } from '../runner/fixtures/test-media.ts'
import { isWholeVideo } from './opens-media.ts'

test.each([
  ['take.mp4', 'its index at the end'],
  ['take.mkv', 'its length at the start'],
])('%s, with %s, is told from its first half', async name => {
  const file = await (await mediaFolder()).make(name, moving(6))
  expect(await isWholeVideo(file, RUN.signal)).toBe(true)
  await truncate(file, Math.floor((await stat(file)).size / 2))
  expect(await isWholeVideo(file, RUN.signal)).toBe(false)
})
