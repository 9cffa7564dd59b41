import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { readJsonFile } from './read-json-file.ts'

test('a step learns what is wrong with a file, and that trying again cannot help', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'step-file-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  const file = join(folder, 'beats.json')
  const failure = () => readJsonFile(file, 'the beat sheet').catch((error: unknown) => error)

  const missing = await failure()
  expect(missing).toBeInstanceOf(PermanentStepFailure)
  expect(missing).toMatchObject({
    message: expect.stringContaining(`Cannot read the beat sheet (${file}): ENOENT`),
  })

  await writeFile(file, '\uFEFF\uFEFF1')
  const damaged = await failure()
  expect(damaged).toBeInstanceOf(PermanentStepFailure)
  expect(damaged).toMatchObject({ message: expect.stringMatching(/^The beat sheet is not JSON: /) })

  await writeFile(file, '\uFEFF[1]')
  expect(await readJsonFile(file, 'the beat sheet')).toEqual([1])
})
