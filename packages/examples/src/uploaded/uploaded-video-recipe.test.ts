import { withFreshTail } from '@vellora/records/builds/fresh-tail.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { GENERAL_DRAWING_ACTION } from '@vellora/records/steps/fresh-steps.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { expect, test } from 'vitest'
import { bundledFreshTail } from '../bundled-recipes.ts'
import { hollowfernFiles } from '../storybook/sample-files.ts'
import { uploadedVideoRecipe } from './uploaded-video-recipe.ts'

const strict = { refuseUnknownStepTypes: true }

test.each([
  { canLook: true, reads: ['clip_words/transcript.txt', 'clip/sheet.jpg'] },
  { canLook: false, reads: ['clip_words/transcript.txt'] },
])(
  'the words of an uploaded video are written from what the AI can take in: $reads',
  ({ canLook, reads }) => {
    const about = { page: 'The "Ladle"', pipeline: 'Soup' }
    const recipe = uploadedVideoRecipe(hollowfernFiles, { canLook, about })
    expect(parseRecipe(recipe, { ...strict, byHand: true })).toMatchObject({ ok: true })
    const words = recipe.steps.find(({ id }) => id === 'clip_text')
    expect(words?.reads).toEqual(reads)
    expect(words?.prompt).toContain('on the Page "The "Ladle"", in its Pipeline "Soup"')
    expect(words?.prompt?.includes('You cannot look at pictures')).toBe(!canLook)
  },
)

test('a Recipe that was built without an Example can be made to its end', () => {
  const drawn: Recipe = {
    steps: [
      {
        id: 'drawing',
        name: 'Drawing',
        kind: 'built_in',
        settings: { action: GENERAL_DRAWING_ACTION },
        reads: [],
        writes: 'drawing/final.mp4',
      },
    ],
  }
  const recipe = withFreshTail(drawn, bundledFreshTail({ name: 'Soup' }))
  expect(parseRecipe(recipe, strict)).toMatchObject({ ok: true })
  expect(recipe.steps[1]?.settings.numbers).toMatchObject({ MIN_SECONDS: 3, MAX_SECONDS: 90 })
})
