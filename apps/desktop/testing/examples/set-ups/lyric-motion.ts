import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { libraryFile, spokenSong } from '../lyric-material.ts'
import type { SetUp } from '../set-up.ts'
import { withShortClip } from '../short-recipe.ts'

const ABOUT = { name: 'Morning bird', goal: 'Parts of our new song, with its words over the video.' }
const FOOTAGE = import.meta.resolve('../../media/morning-bird.mp4')
const LINES = [
  'I wake before the morning',
  'So I sing before the sun',
  'The window is wide open',
  'And the day has just begun',
]

export const setUp: SetUp = {
  languages: ['en'],
  async pipeline({ short }) {
    const recipe = bundledExampleRecipes('lyric_motion', ABOUT)
    const lyrics = {
      name: 'Morning bird.txt',
      type: 'document',
      bytes: Buffer.from(`[Chorus]\n${LINES.join('\n')}\n`),
    } as const
    const song = { name: 'Morning bird.mp3', type: 'audio', bytes: await spokenSong(LINES) } as const
    return {
      example: 'lyric_motion',
      pipeline: ABOUT,
      recipe: short ? withShortClip(recipe) : recipe,
      library: { 'Morning bird': [song, lyrics, await libraryFile(FOOTAGE, 'video')] },
    }
  },
}
