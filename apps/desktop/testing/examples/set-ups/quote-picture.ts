import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = {
  en: { name: 'Words to share', goal: 'A sentence about good bread that is worth a second look.' },
  he: { name: 'מילים לשתף', goal: 'משפט על לחם טוב שכדאי לקרוא פעמיים. בעברית.' },
}

export const setUp: SetUp = {
  languages: ['en', 'he'],
  pipeline: ({ language }) => ({
    example: 'quote_picture',
    pipeline: { ...ABOUT[language], format: 'picture', picturesFrom: 1, picturesTo: 1 },
    recipe: bundledExampleRecipes('quote_picture', ABOUT[language]),
  }),
}
