import { expect, test } from 'vitest'
import { handoffEditWords } from './handoff-edit-words.ts'

const CHOICE = { pageId: 'p', pageName: 'Bakery', pipelineId: 'l', pipelineName: 'Moments' }
const SAVED = { ...CHOICE, folder: '/clips' }

test.each([
  [SAVED, '/clips', 'p/l', undefined],
  [null, null, null, undefined],
  [SAVED, null, null, { canSave: true, text: 'Vellora will stop taking Clips from Snipwell.' }],
  [null, null, 'p/l', { canSave: false, text: 'Choose the Handoff folder.' }],
  [SAVED, '/other', 'p/gone', { canSave: false, text: 'Choose the Clip Pipeline these Clips go to.' }],
  [SAVED, '/other', 'p/l', { canSave: true, text: expect.stringMatching(/will go to .Moments. on .Bakery/) }],
])('the save bar of an edit (%#)', (saved, folder, pipeline, words) => {
  expect(handoffEditWords(saved, { folder, pipeline }, [CHOICE])).toEqual(words)
})
