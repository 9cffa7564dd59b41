/*
 * Holds the reading of a Pipeline's Recipe, and of the answer to a save, to exact results. One
 * sound answer is the base, and each case spreads its own change over it, so the sentences
 * expected come from that change alone.
 */
import { expect, test } from 'vitest'
import { readPipelineRecipe, readSavedRecipe } from './recipe-versions.ts'

const step = {
  id: 'one',
  name: 'Copy',
  kind: 'built_in',
  settings: { action: 'copy' },
  reads: [],
  writes: 'one',
}
/**
 * Has neither start nor tools, which a version may leave out.
 */
const version = {
  version: 2,
  example: 'story',
  copiedFrom: null,
  savedBy: null,
  savedAt: '2025-03-01T12:00:00Z',
  steps: [step],
}
const relative = {
  id: 'other',
  name: 'Other',
  state: 'live',
  pageId: 'page',
  pageName: 'Page',
  pageColour: '#ABCDEF',
}
const answer = {
  pageId: 'page',
  pipelineId: 'pipeline',
  current: version,
  versions: 2,
  relatives: [relative],
}

/**
 * The ids asked for stay the same, so a change of pipelineId makes the answer one for another
 * Pipeline.
 */
function read(change: object) {
  return readPipelineRecipe({ ...answer, ...change }, 'page', 'pipeline')
}

test("a Pipeline's Recipe is read with its relatives", () => {
  // What the reader fills in: an empty list for the missing tools, and null for the relative's
  // missing pageLogo.
  expect(read({})).toEqual({
    ok: true,
    value: {
      ...answer,
      current: { ...version, tools: [] },
      relatives: [{ ...relative, pageLogo: null }],
    },
  })
  // A Pipeline without a Recipe is a sound answer: null for the version and a count of 0.
  expect(read({ current: null, versions: 0, relatives: [] }).ok).toBe(true)
})

// The sentences must come in the order the reader lists them. In 'gaps', current is undefined and
// not null, so it is refused as a version instead of being taken for no Recipe.
test.each<[string, object, readonly string[]]>([
  [
    'another Pipeline',
    { pipelineId: 'other' },
    ['The online service answered with another Pipeline than the one asked for.'],
  ],
  [
    'gaps',
    { current: undefined, versions: -1, relatives: null },
    [
      'The Recipe is not a saved version.',
      'The answer does not say how many versions the Recipe has.',
      'The answer does not list the Pipelines the Recipe could also be applied to.',
    ],
  ],
  [
    'a version that this app cannot read',
    { current: { steps: [], start: 'new', savedBy: '', tools: null } },
    [
      'The Recipe has no version number.',
      'The Recipe started from an Example this app does not know.',
      'The Recipe says how it was made in a way this app cannot read.',
      'The Recipe says where it was copied from in a way this app cannot read.',
      'The Recipe says who saved it in a way this app cannot read.',
      'The Recipe has no time it was saved.',
      "The Recipe's steps cannot be run by this app (The Recipe has no steps.).",
      "The Recipe's tools cannot be read by this app (The tools of the steps are not a list.).",
    ],
  ],
  [
    'a relative in an unknown state',
    { relatives: [relative, { ...relative, state: 'new' }] },
    ['The answer lists a Pipeline this app cannot show.'],
  ],
])('an answer with %s is refused', (_, change, problems) => {
  expect(read(change)).toEqual({ ok: false, problems })
})

test('a save that was applied to a Pipeline without a version is refused whole', () => {
  const applied = [{ pipelineId: 'other', version: 1 }]
  expect(readSavedRecipe({ version: 3, applied })).toEqual({ ok: true, value: { version: 3, applied } })
  // Version 0 is not a whole positive number, and that one entry refuses the sound one beside it
  // too.
  expect(readSavedRecipe({ version: 3, applied: [...applied, { pipelineId: 'third', version: 0 }] })).toEqual(
    {
      ok: false,
      problems: ["The online service's answer is not a saved Recipe."],
    },
  )
})
