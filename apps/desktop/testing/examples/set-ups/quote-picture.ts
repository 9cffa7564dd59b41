import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = { name: 'Words to share', goal: 'A sentence about good bread that is worth a second look.' }

export const setUp: SetUp = {
  languages: ['en'],
  pipeline: () => ({
    example: 'quote_picture',
    pipeline: { ...ABOUT, format: 'picture', picturesFrom: 1, picturesTo: 1 },
    recipe: bundledExampleRecipes('quote_picture', ABOUT),
  }),
}
