import { writeFile } from 'node:fs/promises'
import { kineticRecipe } from '@vellora/examples/kinetic/kinetic-recipe.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { START_FROM_SCRATCH_NOTE } from '@vellora/records/making/redo/redo-note.ts'
import { expect, test } from 'vitest'
import { aiStandInLaunches } from '../../../testing/stand-ins/ai/ai-stand-in.ts'
import { aiCalls } from '../../../testing/stand-ins/ai/calls.ts'
import { tryReadJson } from '../../files/json-file.ts'
import { runRecipe } from '../../runner/run-recipe.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { RunRecipeOptions } from '../../runner/run-types.ts'
import { claudeAiStep } from './claude-step.ts'
import { testAiStep } from './fixtures/test-ai-step.ts'

const SHEET = 'beats/sheet.json'

/** A Kinetic text Post of which only the words are made. */
async function kineticPost() {
  const { folder, postFolder } = await testAiStep()
  const { steps } = kineticRecipe(() => '{}')
  const wordsOnly = [steps.slice(0, 1), steps.slice(-1)].flat().map(step => ({
    ...step,
    reads: step.reads.filter(path => path === SHEET),
  }))
  const run = (options: Partial<RunRecipeOptions> = {}) =>
    runRecipe({ steps: wordsOnly }, postFolder, {
      executors: {
        ai: claudeAiStep({ launch: aiStandInLaunches({ folder }).claude }),
        built_in: (_, { output }) => writeFile(output, '{}'),
      },
      ...options,
    })
  expect((await run()).ok).toBe(true)
  return {
    redo: (note: string, options: Partial<RunRecipeOptions> = {}) =>
      run({ startRedo: { id: note, note, from: 'beats' }, ...options }),
    sheet: async () => fieldsOf(await tryReadJson(inPostFolder(postFolder, SHEET))),
    lastPrompt: () => aiCalls(folder).at(-1)?.prompt,
  }
}

test('a Redo changes what its note says, and keeps the rest and what a person typed', async () => {
  const { redo, sheet } = await kineticPost()
  const before = await sheet()
  const typedCaptions = { instagram: 'Our own words.\n\n#ours #own' }
  await redo('Keep every word. Only make the colours green.', { typedCaptions })
  const instagram = { caption: 'Our own words.', hashtags: ['ours', 'own'] }
  const captions = { ...fieldsOf(before.captions), instagram }
  expect(await sheet()).toEqual({ ...before, palette: 'mint', captions })

  await redo('Another line.')
  expect(await sheet()).toMatchObject({
    title: before.title,
    captions,
    line: expect.not.stringMatching(`${before.line}`),
  })
})

test.each([
  ['no hashtag', 'Our own words.', { caption: 'Our own words.', hashtags: [] }],
  ['more words than a step may write', 'Our own words. '.repeat(100), undefined],
])('a Redo is made of a Post with a typed caption that has %s', async (_, instagram, kept) => {
  const { redo, sheet } = await kineticPost()
  const { captions } = await sheet()
  const written = fieldsOf(fieldsOf(captions).instagram)
  await redo('Only make the colours green.', { typedCaptions: { instagram } })
  expect(await sheet()).toMatchObject({ palette: 'mint', captions: { instagram: kept ?? written } })
})

test('a Post that starts from scratch is told nothing of what it was', async () => {
  const { redo, sheet, lastPrompt } = await kineticPost()
  const before = await sheet()
  await redo('Shorter.')
  await redo(START_FROM_SCRATCH_NOTE)
  expect(lastPrompt()).not.toContain(`${before.title}`)
})
