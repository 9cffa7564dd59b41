import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { TALK, unmarked } from '../../stand-ins/ai/answers/talking-plan.ts'
import { libraryFile } from '../lyric-material.ts'
import { presenterClip } from '../presenter.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = { name: 'Ask the baker', goal: 'Our baker answers one kitchen question to the camera.' }
const SONG = import.meta.resolve('../../media/song-140bpm.mp3')

export const setUp: SetUp = {
  languages: ['en'],
  // The talk is hardly longer than a Post has to be, so there is no shorter one.
  async pipeline() {
    const takes = TALK.takes.map(unmarked)
    return {
      example: 'talking',
      pipeline: ABOUT,
      recipe: bundledExampleRecipes('talking', ABOUT),
      library: {
        Clips: [{ name: 'Stale bread.mp4', type: 'video', bytes: await presenterClip(takes) }],
        Music: [await libraryFile(SONG, 'audio')],
      },
    }
  },
}
