import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { TALK, unmarked } from '../../stand-ins/ai/answers/talking-plan.ts'
import { libraryFile } from '../lyric-material.ts'
import { presenterClip } from '../presenter.ts'
import type { SetUp } from '../set-up.ts'
import { withSettings } from '../short-recipe.ts'

const ABOUT = { name: 'Ask the baker', goal: 'Our baker answers one kitchen question to the camera.' }
const SONG = import.meta.resolve('../../media/song-140bpm.mp3')
/** The first takes hold all that the edit does: a sentence taken twice, key words and a picture. */
const SHORT = { takes: 3, seconds: 3 }

export const setUp: SetUp = {
  languages: ['en'],
  async pipeline({ short }) {
    const takes = TALK.takes.slice(0, short ? SHORT.takes : undefined).map(unmarked)
    const recipe = bundledExampleRecipes('talking', ABOUT)
    return {
      example: 'talking',
      pipeline: ABOUT,
      recipe: short ? withSettings(recipe, { MIN_SECONDS: SHORT.seconds }) : recipe,
      library: {
        Clips: [{ name: 'Stale bread.mp4', type: 'video', bytes: await presenterClip(takes) }],
        Music: [await libraryFile(SONG, 'audio')],
      },
    }
  },
}
