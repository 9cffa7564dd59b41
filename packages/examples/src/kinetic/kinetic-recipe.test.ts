import { readKineticSheet } from '@vellora/records/compositions/kinetic/kinetic-sheet.ts'
import { parsedJson } from '@vellora/records/core/parsed.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { expect, test } from 'vitest'
import { hollowfernFiles } from '../storybook/sample-files.ts'
import { kineticRecipe } from './kinetic-recipe.ts'
import { KINETIC_PALETTES, kineticPrompt } from './kinetic-sheet-prompt.ts'

test('the Recipe is one that Vellora can make', () => {
  const recipe = kineticRecipe(hollowfernFiles, { about: { name: 'Morning lines', goal: '' } })
  expect(parseRecipe(recipe, { refuseUnknownStepTypes: true })).toMatchObject({ ok: true })
})

test("the prompt's example is a beat sheet that the render can draw", () => {
  const [, example = ''] = kineticPrompt().split('For example: ')
  expect(readKineticSheet(parsedJson(example), Object.keys(KINETIC_PALETTES))).toMatchObject({ ok: true })
})
