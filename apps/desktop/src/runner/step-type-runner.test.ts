/*
 * Runs short recipes through executors built by `byStepType`, once to a finished copy and then to
 * failures that no retry could mend.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { expect, test } from 'vitest'
import { copyStep, writeTextStep } from '../steps/media-steps/write-and-copy-steps.ts'
import { testPost, testStep } from './fixtures/test-recipe.ts'
import { byStepType } from './step-type-runner.ts'

/**
 * With no tool runners at all, a tool step has to end in the error of `noRunnerFor`.
 */
const executors = {
  built_in: byStepType('built_in', { write_text: writeTextStep, copy: copyStep }),
  tool: byStepType('tool', {}),
}
const NOTE = testStep('note', 'built_in', { settings: { action: 'write_text', text: 'Hello' } })
const copy = (...reads: string[]) =>
  testStep('copy', 'built_in', { settings: { action: 'copy' }, reads, writes: 'copy' })

test('each step goes to the runner of its type, and a folder is copied whole', async () => {
  const { run, folder } = await testPost([NOTE, copy('note')])
  expect((await run({ executors })).ok).toBe(true)
  expect(await readFile(join(folder, 'copy/out.txt'), 'utf8')).toBe('Hello')
})

// The first case gets as far as `copyStep`, which refuses two reads. "constructor" is a name that
// plain objects inherit, so it must not pass for a known action.
test.each<[Step, string]>([
  [copy('note', 'note/out.txt'), 'copies exactly one file, and reads 2.'],
  [testStep('odd', 'built_in', { settings: { action: 'constructor' } }), 'has no action "constructor" that'],
  [testStep('odd', 'tool'), 'calls no tool, which this runner cannot call.'],
])('a step that cannot be made fails without another try (%#)', async (step, sentence) => {
  const { run, waits } = await testPost([NOTE, step])
  // An empty `waits` is the proof that the run did not pause for another try.
  expect([(await run({ executors })).failed?.why, waits]).toEqual([expect.stringContaining(sentence), []])
})
