import { join } from 'node:path'
import { expect, test } from 'vitest'
import { testStep } from '../runner/fixtures/test-recipe.ts'
import { writeJson } from '../runner/step-io.ts'
import { withCutsShown } from './cuts-shown.ts'
import { scratchFolder } from './fixtures/test-build.ts'

test('the step that wrote the cut list is told in which cut a finding lies', async () => {
  const folder = await scratchFolder()
  const steps = [
    testStep('plan', 'ai'),
    testStep('words', 'ai'),
    testStep('cut', 'built_in', { settings: { action: 'cut_footage', cutList: 'plan/out.txt' } }),
  ]
  const cuts = [4, 7].map(n => ({ n, from: 10, to: 12 }))
  await writeJson(join(folder, 'plan/out.txt'), cuts)
  const problems = ['plan', 'words'].map(step => ({
    check: 5,
    step,
    problem: 'No bread.',
    fix: 'Show it.',
    where: 'Part "shots" at 3.5 s',
  }))
  const { notes } = await withCutsShown(
    { from: 'plan', notes: { plan: 'Again.', words: 'Again.' }, problems },
    steps,
    folder,
  )
  expect(notes).toEqual({
    plan: expect.stringMatching(/^Again\.\nWhere in your cut list each of these is:\n- .*\b7\b.*\nChoose/),
    words: 'Again.',
  })
})
