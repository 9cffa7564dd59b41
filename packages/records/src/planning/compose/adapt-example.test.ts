import { expect, test } from 'vitest'
import { EXAMPLE_BLUEPRINTS } from '../../pipelines/recipe/example-blueprints.ts'
import { EXAMPLES } from '../../recipes/examples.ts'
import type { Recipe } from '../../recipes/recipe.ts'
import { forLineProblems } from '../for-line.ts'
import { type AdaptAnswer, readAdaptReply } from './adapt-answer.ts'
import { adaptExample } from './adapt-example.ts'

function step(id: string, reads: readonly string[] = []) {
  return {
    id,
    name: id,
    kind: 'built_in',
    settings: { action: 'write_text', text: id },
    reads,
    writes: `${id}/${id}.txt`,
  } as const
}

const RECIPE: Recipe = {
  steps: [step('a'), step('b'), step('c', ['b/b.txt']), step('d')],
  blueprint: EXAMPLE_BLUEPRINTS.story,
}

function adapt(answer: Partial<AdaptAnswer>) {
  return adaptExample('story', RECIPE, { drop: [], swap: [], add: [], edit: [], ...answer })
}

function order(answer: Partial<AdaptAnswer>) {
  const adapted = adapt(answer)
  return adapted.ok ? adapted.value.recipe.steps.map(({ id }) => id).join('') : adapted.problems
}

test('steps are dropped, swapped, edited and added, in that order', () => {
  const adapted = adapt({
    drop: ['a'],
    swap: [{ id: 'd', step: step('d') }],
    edit: [{ id: 'd', fields: { name: 'End', settings: { text: 'The end' } } }],
    add: [{ step: step('e'), after: 'b' }],
  })
  if (!adapted.ok) throw new Error(adapted.problems.join('\n'))
  expect(adapted.value.recipe.steps.map(({ id }) => id)).toEqual(['b', 'e', 'c', 'd'])
  expect(adapted.value.recipe.steps.at(-1)).toMatchObject({
    name: 'End',
    settings: { action: 'write_text', text: 'The end' },
  })
  expect(adapted.value.changes.map(({ change, step: id }) => `${change} ${id}`)).toEqual([
    'drop a',
    'swap d',
    'add e',
  ])
  expect(adapted.value.edited).toEqual(['d'])
  expect(adapted.value.recipe.blueprint).toEqual(EXAMPLE_BLUEPRINTS.story)
})

test('steps added first stand in reverse, and one may follow another that was added', () => {
  const add = [
    { step: step('x'), after: null },
    { step: step('y'), after: null },
    { step: step('z'), after: 'x' },
  ]
  expect(order({ add })).toBe('yxzabcd')
})

test.each<[string, Partial<AdaptAnswer>, readonly string[]]>([
  ['a drop of no step', { drop: ['q'] }, [`drop names step "q", which the Example's Recipe does not have.`]],
  [
    'a swap of a dropped step',
    { drop: ['a'], swap: [{ id: 'a', step: step('a') }] },
    ['swap names step "a", which the Recipe does not have (or drops).'],
  ],
  [
    'an edit of a dropped step',
    { drop: ['a'], edit: [{ id: 'a', fields: {} }] },
    ['edit names step "a", which the Recipe does not have (or drops or swaps).'],
  ],
  [
    'an edit of an id',
    { edit: [{ id: 'a', fields: { id: 'z' } }] },
    [
      'The edit of step "a" changes id, which an edit cannot (only name, does, tool, settings, prompt, model, effort, reads, writes).',
    ],
  ],
  [
    'an edit that swaps',
    { edit: [{ id: 'd', fields: { settings: { action: 'copy' }, reads: ['a/a.txt'] } }] },
    [expect.stringMatching(/^The edit of step "d" makes it another type of step/)],
  ],
  [
    'an add after no step',
    { add: [{ step: {}, after: 'q' }] },
    ['add puts step "" after "q", which the Recipe does not have.'],
  ],
  [
    'a drop of what another step reads',
    { drop: ['b'] },
    ['Step "c": reads "b/b.txt", which is not in the folder of an earlier step.'],
  ],
  [
    'too many changes',
    {
      drop: ['a', 'd'],
      add: [
        { step: step('x'), after: null },
        { step: step('y'), after: null },
      ],
    },
    ['The Recipe drops, adds or swaps 4 steps; an adapted Example changes at most 3.'],
  ],
  [
    'a Post that is something else',
    { blueprint: { ...EXAMPLE_BLUEPRINTS.story, parts: [] } },
    [expect.anything()],
  ],
])('%s is refused', (_, answer, problems) => {
  expect(adapt(answer)).toEqual({ ok: false, problems })
})

const OWN_VOICE = { id: 'voice', kind: 'sound', role: 'voice', from: { linked: 'videos' } } as const
const OWN_VIDEOS = { id: 'own', kind: 'footage', from: { linked: 'videos' } } as const

test("every Example's own Blueprint is what the Example is for", () => {
  const lost = EXAMPLES.flatMap(({ id }) => forLineProblems(id, EXAMPLE_BLUEPRINTS[id]))
  expect(lost).toEqual([])
})

test.each([
  [
    'storybook',
    { parts: [...EXAMPLE_BLUEPRINTS.storybook.parts.filter(({ id }) => id !== 'voice'), OWN_VOICE] },
    "a narrator's voice Vellora makes",
  ],
  [
    'motion_promo',
    { parts: [...EXAMPLE_BLUEPRINTS.motion_promo.parts, OWN_VIDEOS] },
    "no video of the Member's as the picture",
  ],
  ['kinetic', { parts: [...EXAMPLE_BLUEPRINTS.kinetic.parts, OWN_VOICE] }, 'no voice, footage or pictures'],
  [
    'talking',
    { parts: EXAMPLE_BLUEPRINTS.talking.parts.filter(({ id }) => id !== 'captions') },
    'captions that follow each word they say',
  ],
  ['swipe_pictures', { length: { pages: 1 } }, 'a carousel of more than one picture'],
  ['quote_picture', { length: { pages: 2 } }, 'one picture'],
] as const)('%s is refused once it has lost its point', (example, change, lost) => {
  expect(forLineProblems(example, { ...EXAMPLE_BLUEPRINTS[example], ...change })).toEqual([
    expect.stringContaining(`it has lost ${lost}. Keep it`),
  ])
})

test.each<[string, unknown]>([
  ['{}', { ok: true, value: { drop: [], swap: [], add: [], edit: [] } }],
  [
    '```json\n{"drop":["a"],"blueprint":null}\n```',
    { ok: true, value: { drop: ['a'], swap: [], add: [], edit: [] } },
  ],
  [
    '{"drop":"a","swap":[1],"add":[{"step":{}}],"edit":[{"id":"a"}]}',
    {
      ok: false,
      problems: [
        'drop is not a list of step ids.',
        'swap is not a list of objects.',
        'add 1 has no step and no after (a step id, or null for first).',
        'edit 1 has no id and fields.',
      ],
    },
  ],
])('the answer %j is read', (answer, read) => {
  expect(readAdaptReply(`Here: <vellora-adapt>${answer}</vellora-adapt>`)).toEqual(read)
})
