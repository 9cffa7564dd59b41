import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { SetUp } from '../set-up.ts'
import { withFrameRate } from '../short-recipe.ts'

const ABOUT = {
  en: { name: 'Bread in one line', goal: 'One thing about good bread, every morning.' },
  he: { name: 'לחם בשורה אחת', goal: 'דבר אחד על לחם טוב, בכל בוקר. בעברית.' },
}

/** Its length is that of its line, so the short one has fewer frames instead. */
export const setUp: SetUp = {
  languages: ['en', 'he'],
  shortHasFewFrames: true,
  pipeline({ language, short }) {
    const recipe = bundledExampleRecipes('kinetic', ABOUT[language])
    return {
      example: 'kinetic',
      pipeline: ABOUT[language],
      recipe: short ? withFrameRate(recipe, 10) : recipe,
    }
  },
}
