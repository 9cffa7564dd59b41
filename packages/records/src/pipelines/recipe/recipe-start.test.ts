/*
 * Holds the readers of Recipe starts, choices and copyable Recipes to their results, along with
 * how notes from Checks become lessons. Refusals are compared as lists of sentences or as rules,
 * so the order in which problems are gathered counts as much as the wording. Some inputs break two
 * rules at once, which fixes the one that is reported.
 */
import { expect, test } from 'vitest'
import { canKeepNote, worthKnowingLessons } from '../../lessons/worth-knowing-lesson.ts'
import {
  checkRecipeChoice,
  checkRecipeStartBody,
  readRecipeSources,
  recipeStartProblemText,
} from './recipe-start.ts'

const step = {
  id: 'files',
  name: 'Files',
  kind: 'built_in',
  settings: { action: 'member_files', linked: 'videos' },
  reads: [],
  writes: 'files',
}

test('a Recipe starts from another Pipeline, or from the steps of an Example', () => {
  // Tools that are not a list go unnoticed here, because a start with copyFrom returns before its
  // tools are looked at.
  expect(checkRecipeStartBody({ copyFrom: 'p', tools: 5 })).toEqual({
    ok: true,
    value: { kind: 'pipeline', pipelineId: 'p' },
  })
  expect(checkRecipeStartBody({ example: 'story', steps: [step] })).toMatchObject({
    ok: true,
    value: { kind: 'example', example: 'story', recipe: { steps: [{ id: 'files' }] }, tools: [] },
  })
})

// '../p' is no record id, yet with an Example beside it the answer is 'both', since that rule is
// tested first. Tools of null are refused because a default value replaces undefined, not null.
test.each([
  [
    { copyFrom: '../p', example: 'story' },
    ["A Recipe starts from an Example or from another Pipeline's Recipe, not both."],
  ],
  [{ copyFrom: '../p' }, ['That is not a Pipeline Vellora can copy a Recipe from.']],
  [{}, ["Choose an Example or another Pipeline's Recipe to start from."]],
  [{ example: 'odd', steps: [] }, ['That is not an Example Vellora has.', 'The Recipe has no steps.']],
  [
    { steps: [step], tools: null },
    [
      "Choose an Example or another Pipeline's Recipe to start from.",
      'The tools of the steps are not a list.',
    ],
  ],
])('a start is refused (%#)', (typed, sentences) => {
  const checked = checkRecipeStartBody(typed)
  expect(checked.ok ? [] : checked.problems.map(recipeStartProblemText)).toEqual(sentences)
})

test.each([
  [null, 'required'],
  [{ example: 'odd' }, 'invalid'],
  [{ example: 'story', copyFrom: 'p' }, 'both'],
])('the choice %j is refused', (typed, rule) => {
  expect(checkRecipeChoice(typed)).toMatchObject({ ok: false, problems: [{ rule }] })
})

test('a list of Recipes reports all that is wrong with it', () => {
  const names = { name: 'Tips', pageName: 'Studio', pageColour: '#AABBCC' }
  const source = {
    id: 'p',
    ...names,
    state: 'live',
    pageId: 'page',
    pageLogo: '',
    example: 'story',
    version: 1,
  }
  expect(readRecipeSources({ pageId: 'page', pipelineId: 'q', sources: [source] }, 'page', 'q')).toEqual({
    ok: true,
    value: [{ ...source, pageLogo: null }],
  })
  // 2.5 is not whole and null is no record, so two of the three entries give a sentence each and
  // the sound one between them gives none. The wrong Pipeline id does not stop the list from being
  // read.
  const wrong = { pageId: 'page', pipelineId: 'q', sources: [{ ...source, version: 2.5 }, source, null] }
  expect(readRecipeSources(wrong, 'page', 'other')).toEqual({
    ok: false,
    problems: [
      'The online service answered with another Pipeline than the one asked for.',
      'The answer lists a Recipe this app cannot show.',
      'The answer lists a Recipe this app cannot show.',
    ],
  })
})

// Brackets nested in the place go with it, other brackets stay, and a note that is nothing but a
// place keeps its text.
test.each([
  ['Shot 3 is dark (at 4 s (near the end))', 'Shot 3 is dark'],
  ['It shows f(x)', 'It shows f(x)'],
  ['  (at 4 s)', '(at 4 s)'],
  ['It ends oddly)', 'It ends oddly)'],
])('the note "%s" is kept without its place', (note, text) => {
  const [lesson] = worthKnowingLessons([{ passed: true, reason: null, notes: [note] }])
  expect(lesson?.draft.text).toBe(text)
})

test('a note is kept in Hebrew too where the Check said it', () => {
  const he = [{ of: 'The shots are dark', problem: 'הצילומים כהים' }]
  const notRun = { passed: true, reason: null, notRun: true, notes: ['Never'] } as const
  // The Check that was not run gives no lesson but still counts, so the next one is number 2. Its
  // Hebrew is found although the reason has a prefix and a full stop that 'of' lacks.
  const checks = [notRun, { passed: true, reason: 'Worth knowing: The shots are dark.', he }]
  expect(worthKnowingLessons(checks)).toMatchObject([
    { check: 2, draft: { he: 'הצילומים כהים', origin: 'worth_knowing' } },
  ])
})

test.each([
  ['editor', true],
  ['viewer', false],
  ['owner', false],
])('whether a person whose access is %s may keep a note: %s', (access, may) => {
  expect(canKeepNote(access)).toBe(may)
})
