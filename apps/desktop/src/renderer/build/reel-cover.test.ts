import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { EXAMPLES } from '@vellora/records/recipes/examples.ts'
import { parseUploadStep } from '@vellora/records/steps/upload-step.ts'
import { expect, test } from 'vitest'
import { reelCover } from './reel-cover.ts'

test.each(EXAMPLES)('the cover of $id is looked for where its Recipe leaves it', ({ id }) => {
  for (const step of bundledExampleRecipes(id, { name: 'Soup', goal: '' }).steps) {
    const upload = parseUploadStep(step)
    if (upload.ok)
      expect(reelCover(`tries/1/${upload.value.inputs.video}`)).toBe(`tries/1/${upload.value.inputs.cover}`)
  }
})
