import { parsedJson } from '@vellora/records/core/parsed.ts'
import { launchFilmDataSchema } from '@vellora/records/launch-film/film-data.ts'
import { checkAgainstSchema } from '@vellora/records/recipes/answer-schema.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { expect, test } from 'vitest'
import { launchFilmBriefNow, launchFilmBuildPrompt, launchFilmPlanPrompt } from './launch-film-prompts.ts'
import { launchFilmRecipe } from './launch-film-recipe.ts'
import { launchFilmPlanSchema } from './launch-film-schemas.ts'

test('the Recipe is one that Vellora can make', () => {
  expect(parseRecipe(launchFilmRecipe(), { refuseUnknownStepTypes: true })).toMatchObject({ ok: true })
})

test('also the brief of an older Recipe may leave out an address that nobody told', () => {
  const brief = launchFilmRecipe().steps.find(({ id }) => id === 'brief') ?? expect.unreachable()
  const old = {
    ...brief,
    prompt: 'url: such as example.com: no https:// before it and no path after it',
    settings: { schema: { type: 'object', required: ['slogan', 'url'] } },
  }
  const { prompt, settings } = launchFilmBriefNow(old)
  expect(prompt).toMatch(/no path after it\. Only one that .* never guess one$/)
  expect(settings.schema).toEqual({ type: 'object', required: ['slogan'] })
  expect(launchFilmBriefNow(brief)).toBe(brief)
})

test.each([
  ['a plan', launchFilmPlanPrompt(), launchFilmPlanSchema()],
  ['film data', launchFilmBuildPrompt(), launchFilmDataSchema()],
])('the example of %s in its prompt is an answer that the step takes', (_name, prompt, schema) => {
  const lastLine = prompt.split('\n').at(-1) ?? ''
  const example = parsedJson(lastLine.slice(lastLine.indexOf('{')))
  expect(checkAgainstSchema(example, schema)).toEqual([])
})
