import { writeFile } from 'node:fs/promises'
import { kineticRecipe } from '@vellora/examples/kinetic/kinetic-recipe.ts'
import { expect, test } from 'vitest'
import { testPost, testStep } from '../../runner/fixtures/test-recipe.ts'
import { drawnSheetOf, kineticSheetStep } from './kinetic-sheet-step.ts'

const { steps } = kineticRecipe(() => '{}')
const words = ['Start', 'small.', 'Start', 'slow.', 'Just', 'start.']
const good = {
  line: words.join(' '),
  palette: 'mint',
  beats: words.map(word => ({ words: word, move: 'slam' })),
}
const bad = { ...good, line: 'Start now.' }

/** Runs the first step with an AI that gives these answers, the last of them again and again. */
async function run([step]: typeof steps, answers: readonly unknown[]) {
  if (!step) throw new Error('There is no step to run.')
  const notes: (string | undefined)[] = []
  const ai = kineticSheetStep(async (_step, { note, output }) => {
    await writeFile(output, JSON.stringify(answers[notes.length] ?? answers.at(-1)))
    notes.push(note)
  }, drawnSheetOf(steps))
  const post = await testPost([step])
  return { notes, result: await post.run({ executors: { ai } }) }
}

test('a beat sheet that the render would refuse is asked for again, with what is wrong with it', async () => {
  const { notes, result } = await run(steps, [bad, good])
  expect(result.ok).toBe(true)
  expect(notes).toEqual([undefined, expect.stringContaining('which is not the line "Start now."')])
})

test('a beat sheet that stays wrong fails its step', async () => {
  const { result } = await run(steps, [bad])
  expect(result.steps).toMatchObject([
    { outcome: 'failed', error: expect.stringContaining('cannot be drawn') },
  ])
})

test("another AI step's answer is not read as a beat sheet", async () => {
  const { notes, result } = await run([testStep('words', 'ai')], [bad])
  expect(result.ok).toBe(true)
  expect(notes).toHaveLength(1)
})
