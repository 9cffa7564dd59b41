import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = {
  en: { name: 'Bread in one line', goal: 'One thing about good bread, every morning.' },
  he: { name: 'לחם בשורה אחת', goal: 'דבר אחד על לחם טוב, בכל בוקר. בעברית.' },
}

/** It has no short form: its length is that of its line, and its Checks want eight seconds. */
export const setUp: SetUp = {
  languages: ['en', 'he'],
  pipeline: ({ language }) => ({
    example: 'kinetic',
    pipeline: ABOUT[language],
    recipe: bundledExampleRecipes('kinetic', ABOUT[language]),
  }),
}
