import { stat } from 'node:fs/promises'
import { expect, test, vi } from 'vitest'
import { ffmpeg, mediaFolder, moving, RUN, signal, tone } from '../runner/fixtures/test-media.ts'
import { correctLoudness } from './music/loudness-pass.ts'
import { makeContactSheet } from './pictures/plates-sheet.ts'

const HELD_MS = 200

/** A virus scanner on Windows: nobody renames or deletes a file in its first moments. */
vi.mock('node:fs/promises', async original => {
  const files = await original<typeof import('node:fs/promises')>()
  async function refuseWhileHeld(path: string) {
    const changed = await files.stat(path).catch(() => undefined)
    if (!changed || Date.now() - changed.mtimeMs > HELD_MS) return
    throw Object.assign(new Error(`EBUSY: ${path}`), { code: 'EBUSY' })
  }
  return {
    ...files,
    async rename(from: string, to: string) {
      await refuseWhileHeld(from)
      return files.rename(from, to)
    },
    async rm(path: string, options: Parameters<typeof files.rm>[1]) {
      // Node itself tries again, but only so.
      if (!options?.recursive || !options.maxRetries) await refuseWhileHeld(path)
      return files.rm(path, options)
    },
  }
})

test('steps put their files in place while a virus scanner holds each new one for a moment', async () => {
  const { path, make } = await mediaFolder()
  const [video, plate] = [await make('a.mp4', moving(1), tone(1)), await make('plate.png', moving(1))]
  const pass = { video, gainDb: 3, maxTruePeak: -1, encoding: ['-c:a', 'aac'] }
  await correctLoudness(ffmpeg.ffmpeg, pass, RUN)
  await makeContactSheet({ plates: [plate], output: path('sheet.jpg'), ffmpeg: ffmpeg.ffmpeg, signal })
  expect((await stat(path('sheet.jpg'))).size).toBeGreaterThan(0)
})
