/*
 * Measures a small real folder tree, made once for all cases and removed at the end, so links and
 * missing paths behave as they do on disk.
 */
import { mkdir, mkdtemp, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { NO_LINKS } from '../../testing/system-gaps.ts'
import { measureStepSize } from './step-size.ts'

let folder: string

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'vellora-size-'))
  await mkdir(join(folder, 'plates', 'more'), { recursive: true })
  // The emoji is one character but four bytes in UTF-8, so this text counts as 4 characters and 7
  // bytes.
  await writeFile(join(folder, 'script.txt'), 'abc\u{1F600}')
  await writeFile(join(folder, 'plates', '1.png'), 'x'.repeat(10))
  await writeFile(join(folder, 'plates', 'more', '2.png'), 'x'.repeat(5))
  // Leads back to the folder that holds it, so following it would go round in circles.
  if (!NO_LINKS) await symlink(folder, join(folder, 'plates', 'all'))
})

afterAll(() => rm(folder, { recursive: true, force: true }))

// The Check's output is missing, yet it measures 22: its inputs give 7 + 15 bytes.
test.each([
  ['an AI step by the characters it wrote', 'ai', {}, 'script.txt', { unit: 'characters', count: 4 }],
  ['a folder without what its links lead to', 'tool', {}, 'plates', { unit: 'bytes', count: 15 }],
  ['a Check by what it looked at', 'check', {}, 'gone', { unit: 'bytes', count: 22 }],
  ['nothing that is not there', 'built_in', { action: 'draw' }, 'gone', undefined],
  ['no folder where a text should be', 'ai', {}, 'plates', undefined],
])('measures %s', async (_, kind, settings, output, size) => {
  const inputs = [join(folder, 'script.txt'), join(folder, 'plates')]
  expect(await measureStepSize({ kind, settings }, { output: join(folder, output), inputs })).toEqual(size)
})
