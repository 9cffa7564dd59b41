import { parsedJson } from '@vellora/records/core/parsed.ts'
import { launchFilmDataSchema } from '@vellora/records/launch-film/film-data.ts'
import { checkAgainstSchema } from '@vellora/records/recipes/answer-schema.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { expect, test } from 'vitest'
import { launchFilmBuildPrompt, launchFilmPlanPrompt } from './launch-film-prompts.ts'
import { launchFilmRecipe } from './launch-film-recipe.ts'
import { launchFilmPlanSchema } from './launch-film-schemas.ts'

test('the Recipe is one that Vellora can make', () => {
  expect(parseRecipe(launchFilmRecipe(), { refuseUnknownStepTypes: true })).toMatchObject({ ok: true })
})

test.each([
  ['a plan', launchFilmPlanPrompt(), launchFilmPlanSchema()],
  ['film data', launchFilmBuildPrompt(), launchFilmDataSchema()],
])('the example of %s in its prompt is an answer that the step takes', (_name, prompt, schema) => {
  const lastLine = prompt.split('\n').at(-1) ?? ''
  const example = parsedJson(lastLine.slice(lastLine.indexOf('{')))
  expect(checkAgainstSchema(example, schema)).toEqual([])
})
