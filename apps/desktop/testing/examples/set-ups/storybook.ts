import { hollowfernFiles } from '@vellora/examples/storybook/sample-files.ts'
import { storybookRecipe } from '@vellora/examples/storybook/storybook-recipe.ts'
import { plate } from '../../stand-ins/paid-tools/goods.ts'
import type { SetUp } from '../set-up.ts'
import { withFrameRate } from '../short-recipe.ts'

const ABOUT = {
  name: 'Small stories',
  goal: 'A painted story about one small lesson in living, every evening.',
}
const SHORT = { MIN_WORDS: 45, MAX_WORDS: 60 }

/** English only: its voice has to be heard. */
export const setUp: SetUp = {
  languages: ['en'],
  async pipeline({ short }) {
    const hero = await plate('The hero', { width: 256, height: 256 }, true).make()
    return {
      example: 'storybook',
      pipeline: ABOUT,
      recipe: short ? withFrameRate(storybookRecipe(withFewWords), 4) : storybookRecipe(hollowfernFiles),
      library: { Characters: [{ name: 'hero.png', type: 'image', bytes: hero }] },
    }
  },
}

function withFewWords(path: string): string {
  const file = hollowfernFiles(path)
  return path === 'write/settings.json' ? JSON.stringify({ ...JSON.parse(file), ...SHORT }) : file
}
