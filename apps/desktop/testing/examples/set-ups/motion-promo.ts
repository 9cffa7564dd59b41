import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { SetUp } from '../set-up.ts'
import { withFrameRate } from '../short-recipe.ts'

const ABOUT = { name: 'Hollow Bread Club', goal: 'We put a loaf aside for our members every morning.' }

/** Its length is that of its narration, so the short one has fewer frames instead. */
export const setUp: SetUp = {
  languages: ['en'],
  shortHasFewFrames: true,
  pipeline({ short }) {
    const recipe = bundledExampleRecipes('motion_promo', ABOUT)
    return { example: 'motion_promo', pipeline: ABOUT, recipe: short ? withFrameRate(recipe, 6) : recipe }
  },
}
