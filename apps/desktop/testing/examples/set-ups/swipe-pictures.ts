import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { SWIPE_PICTURES } from '@vellora/records/compositions/pictures/swipe-pictures.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = {
  name: 'Baking, step by step',
  goal: 'One small lesson about baking at home, a point to a picture.',
}

export const setUp: SetUp = {
  languages: ['en'],
  pipeline({ short }) {
    const count = short ? SWIPE_PICTURES.min : SWIPE_PICTURES.count
    return {
      example: 'swipe_pictures',
      pipeline: { ...ABOUT, format: 'picture', picturesFrom: count, picturesTo: count },
      recipe: bundledExampleRecipes('swipe_pictures', { ...ABOUT, pictures: { from: count, to: count } }),
    }
  },
}
