import { hollowfernFiles } from '@vellora/examples/storybook/sample-files.ts'
import { storybookRecipe } from '@vellora/examples/storybook/storybook-recipe.ts'
import { plate } from '../../stand-ins/paid-tools/goods.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = {
  name: 'Small stories',
  goal: 'A painted story about one small lesson in living, every evening.',
}
const SHORT = new Map<string, object>([
  ['write/settings.json', { MIN_WORDS: 45, MAX_WORDS: 60 }],
  ['publisher/measured-checks.json', { FPS: 4 }],
])

/** English only: its voice has to be heard. */
export const setUp: SetUp = {
  languages: ['en'],
  shortHasFewFrames: true,
  async pipeline({ short }) {
    const hero = await plate('The hero', { width: 256, height: 256 }, true).make()
    return {
      example: 'storybook',
      pipeline: ABOUT,
      recipe: storybookRecipe(short ? shortFiles : hollowfernFiles),
      library: { Characters: [{ name: 'hero.png', type: 'image', bytes: hero }] },
    }
  },
}

function shortFiles(path: string): string {
  const file = hollowfernFiles(path)
  return SHORT.has(path) ? JSON.stringify({ ...JSON.parse(file), ...SHORT.get(path) }) : file
}
