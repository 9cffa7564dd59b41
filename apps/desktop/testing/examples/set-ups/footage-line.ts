import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { libraryFile } from '../lyric-material.ts'
import type { SetUp } from '../set-up.ts'
import { withShortClip } from '../short-recipe.ts'

const ABOUT = {
  en: { name: 'Before you wake', goal: 'Our bakery at work, with one line about it.' },
  he: { name: 'לפני שאתם קמים', goal: 'המאפייה שלנו בעבודה, עם שורה אחת עליה. בעברית.' },
}
const FOOTAGE = ['oven', 'morning-buns', 'flat-white'].map(name =>
  import.meta.resolve(`@vellora/online-service/demo/media/library/${name}.mp4`),
)
const SONG = import.meta.resolve('../../media/song-140bpm.mp3')

export const setUp: SetUp = {
  languages: ['en', 'he'],
  async pipeline({ language, short }) {
    const recipe = bundledExampleRecipes('footage_line', ABOUT[language])
    return {
      example: 'footage_line',
      pipeline: ABOUT[language],
      recipe: short ? withShortClip(recipe) : recipe,
      library: {
        'At work': await Promise.all([
          libraryFile(SONG, 'audio'),
          ...FOOTAGE.map(file => libraryFile(file, 'video')),
        ]),
      },
    }
  },
}
