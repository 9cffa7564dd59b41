import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { DEFAULT_TALKING_STYLE } from '@vellora/records/footage/talking/talking-style.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { expect, test } from 'vitest'
import { recipeStepRows, type StepTuning, withStepTuning } from './recipe-steps.ts'
import { clipToolRows } from './recipe-tools.ts'

const recipeOf = (example: ExampleId) => bundledExampleRecipes(example, { name: 'Bread', goal: 'Bread.' })

test("each step's row names its kind, what makes it and who is paid", () => {
  const rows = recipeStepRows(recipeOf('storybook').steps)
  expect(rows.slice(1).map(({ icon, chip, paid }) => [icon, chip.name, paid].join(' ').trim())).toEqual([
    'write AI Account',
    'voice ElevenLabs elevenlabs',
    'text Caption timing · Built in',
    'write AI Account',
    'image Higgsfield higgsfield',
    'write AI Account',
    'music ElevenLabs elevenlabs',
    'video Built in',
    'check Built in',
    'step Built in',
  ])
})

test.each<[ExampleId, string, StepTuning, object]>([
  ['kinetic', 'beats', { does: '  ', model: 'haiku' }, { does: null, model: 'haiku', effort: null }],
  ['kinetic', 'render', { model: 'haiku' }, { model: null, tunable: false }],
  ['lyric_motion', 'plan', { clipSeconds: 30 }, { clipSeconds: 30, setting: 'About 30 s' }],
  ['lyric_motion', 'plan', { clipSeconds: 31, effort: 'low' }, { clipSeconds: null, effort: 'low' }],
  [
    'launch_film',
    'screens',
    { address: ' shop.example/a ', model: 'haiku' },
    { address: 'shop.example/a', model: null },
  ],
  ['launch_film', 'screens', { address: 'a'.repeat(301) }, { address: '' }],
])('in %s, the step %s tuned with %j is still a Recipe, with the row %j', (example, id, tuning, row) => {
  const tuned = withStepTuning(recipeOf(example), id, tuning)
  expect(recipeStepRows(tuned.steps).find(step => step.id === id)).toMatchObject(row)
  expect(parseRecipe(tuned).ok).toBe(true)
})

test('a tuning that is taken back leaves the Recipe as it was', () => {
  const recipe = recipeOf('lyric_motion')
  const tuned = withStepTuning(recipe, 'plan', { clipSeconds: 15, model: 'haiku' })
  expect(withStepTuning(tuned, 'plan', { clipSeconds: null, model: null })).toStrictEqual(recipe)
})

test('a Talking style reaches the steps that plan and fetch its pictures, unless it does not read', () => {
  const recipe = recipeOf('talking')
  const talkingStyle = { ...DEFAULT_TALKING_STYLE, pictures: 'off' } as const
  const { steps } = withStepTuning(recipe, 'tk_render', { talkingStyle })

  expect(steps.filter(({ settings }) => settings.pictures === 'off').map(({ id }) => id)).toEqual([
    'tk_plan',
    'tk_icons',
  ])
  expect(recipeStepRows(steps).flatMap(row => row.talkingStyle ?? [])).toEqual([talkingStyle])
  expect(withStepTuning(recipe, 'tk_render', { talkingStyle: { ...talkingStyle, colour: 'sunset' } })).toBe(
    recipe,
  )
})

test("a Clips Recipe lists Snipwell's steps first, then its own in its own order", () => {
  const keys = clipToolRows([{ id: 'cp_words' }, { id: 'other' }, { id: 'cp_clip' }]).map(({ key }) => key)
  expect(keys.join(' ')).toMatch(/^(snipwell-\S+ )+cp_words cp_clip$/)
})
