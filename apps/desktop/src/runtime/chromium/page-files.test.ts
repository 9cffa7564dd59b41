/*
 * Asks `answerWithFile` for paths in a temporary folder. The secret lies just outside the served
 * folder, so a path that climbed out would find a real file and fail the test.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { answerWithFile } from './page-files.ts'

test('only files inside the page folder are served', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-page-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  await mkdir(join(folder, 'page'))
  await writeFile(join(folder, 'secret.txt'), 'secret')
  await writeFile(join(folder, 'page', 'index.html'), 'page')
  const status = async (path: string) =>
    (await answerWithFile(join(folder, 'page'), `https://app.vellora.localhost${path}`)).status
  expect(await status('/')).toBe(200)
  // An encoded slash keeps the URL parser from resolving the dots, so they reach the file lookup.
  for (const path of ['/..%2fsecret.txt', '/%2e%2e%2fsecret.txt', '/missing.js', '/%E0%A4%A', '/a%00b']) {
    expect(await status(path), path).toBe(404)
  }
})
