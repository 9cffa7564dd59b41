import { mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testStep } from './fixtures/test-recipe.ts'
import { forgetSteps, forgetStepsAfterStep } from './forget-steps.ts'
import { JOURNAL_FILE, readJournal, writeJournal, writeStepJournal } from './journal-file.ts'

vi.mock('node:fs/promises', async load => {
  const real = await load<typeof import('node:fs/promises')>()
  return { ...real, rename: vi.fn(real.rename) }
})

const PAID: StepJournal = {
  steps: {
    voice: {
      state: 'done',
      attempts: 1,
      jobs: [{ tool: 'elevenlabs', ids: { flow_id: 'f' }, credits: 120 }],
    },
    video: { state: 'done', attempts: 2 },
  },
}
const STEPS = { steps: [testStep('voice', 'tool'), testStep('video', 'built_in')] }

let folder: string

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'vellora-journal-'))
})

afterEach(async () => {
  vi.mocked(rename).mockReset()
  await rm(folder, { recursive: true, force: true })
})

test('a journal is read as it was written, and nothing else is left beside it', async () => {
  expect(await readJournal(folder)).toEqual({ steps: {} })
  await writeFile(join(folder, `${JOURNAL_FILE}.tmp`), 'cut o')
  await writeStepJournal(folder, PAID)
  expect(await readJournal(folder)).toEqual(PAID)
  expect(await readdir(folder)).toEqual([JOURNAL_FILE])
})

test.each([
  ['', /^The journal .*journal\.json cannot be read: Unexpected end/],
  [
    '{"steps": {"a": {"state": "paused", "attempts": 1}}}',
    /cannot be read: The entry for step "a" has state "paused"/,
  ],
])('a damaged journal (%s) stops the making and stays as it is', async (text, message) => {
  const file = join(folder, JOURNAL_FILE)
  await writeFile(file, text)
  await expect(readJournal(folder)).rejects.toThrow(message)
  await expect(forgetSteps(folder, ['a'])).rejects.toThrow(message)
  expect(await readFile(file, 'utf8')).toBe(text)
})

test.each([
  ['EBUSY', 1, [25]],
  ['EPERM', 99, [25, 50, 100, 200, ...Array(12).fill(400)]],
  ['ENOSPC', 1, []],
])('a write refused with %s %i times waits %j ms', async (code, times, waited) => {
  const waits: number[] = []
  const refused = Object.assign(new Error('refused'), { code })
  for (let time = 0; time < times; time += 1) vi.mocked(rename).mockRejectedValueOnce(refused)
  const written = writeJournal(folder, PAID, async ms => void waits.push(ms))
  if (code === 'EBUSY') await written
  else await expect(written).rejects.toBe(refused)
  expect(waits).toEqual(waited)
})

test('forgotten steps are made again, and what they paid for still counts', async () => {
  await writeStepJournal(folder, PAID)
  await forgetStepsAfterStep(folder, STEPS, 'voice')
  expect(Object.keys((await readJournal(folder)).steps)).toEqual(['voice'])
  await forgetSteps(folder, ['voice'])
  expect(await readJournal(folder)).toEqual({ steps: {}, spentBefore: { elevenlabs: 120 } })
  await expect(forgetStepsAfterStep(folder, STEPS, 'music')).rejects.toThrow(
    'Step "music" is not one of the Recipe\'s steps, so nothing can be made again after it.',
  )
})
