/*
 * Carries the edits of one Recipe over to another and checks that what the other has of its own
 * survives.
 */
import { expect, test } from 'vitest'
import type { Step } from '../../recipes/recipe.ts'
import { stepEdits, withStepEdits } from './step-edits.ts'

const words: Step = {
  id: 'words',
  name: 'Words',
  kind: 'ai',
  does: 'Writes a line',
  prompt: 'This is the Pipeline "Bread".',
  model: 'opus',
  settings: { schema: { type: 'string' }, clip: 20 },
  reads: [],
  writes: 'words/words.json',
}
const upload: Step = { ...words, id: 'upload', kind: 'built_in', settings: { action: 'upload' } }

test('another Recipe gets only what was changed, in the steps that it has too', () => {
  // Leaves the model out, so the edit must take it away: the other Recipe's step ends with model
  // undefined.
  const { model: _, ...unchosen } = words
  const edited = {
    ...unchosen,
    does: 'Writes a short line',
    settings: { schema: { type: 'string' }, clip: 30 },
  }
  // The step 'new' was not there before and gives no edit. In 'words' the schema is equal, so of
  // the settings only clip is carried, from 20 to 30.
  const edits = stepEdits([words, upload], [edited, upload, { ...words, id: 'new' }])

  const own = {
    ...words,
    prompt: 'This is the Pipeline "Flour".',
    effort: 'high',
    settings: { clip: 5, tone: 'dry' },
  }
  const other = { ...words, id: 'song' }
  expect(withStepEdits([own, other, upload], edits)).toEqual([
    { ...own, does: 'Writes a short line', model: undefined, settings: { clip: 30, tone: 'dry' } },
    other,
    upload,
  ])
  // Has the id of the edited step but is of another type, so it stays as it was.
  const drawn: Step = { ...words, kind: 'built_in', settings: { action: 'copy' } }
  expect(withStepEdits([drawn], edits)).toEqual([drawn])
})
