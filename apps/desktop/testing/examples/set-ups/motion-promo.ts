import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = { name: 'Hollow Bread Club', goal: 'We put a loaf aside for our members every morning.' }

/** Its length is that of its narration. */
export const setUp: SetUp = {
  languages: ['en'],
  pipeline: () => ({
    example: 'motion_promo',
    pipeline: ABOUT,
    recipe: bundledExampleRecipes('motion_promo', ABOUT),
  }),
}
