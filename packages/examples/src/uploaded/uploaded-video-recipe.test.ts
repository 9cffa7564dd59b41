/*
 * Tests that two kinds of Recipe can be parsed and carry the right details: the one for a video
 * that somebody uploads finished, and one that was built without an Example and gets its closing
 * steps from withFreshTail. The first is tried with an AI that can look at pictures and one that
 * cannot, the second with four shapes of Post.
 */
import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import { withFreshTail } from '@vellora/records/builds/fresh-tail.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { GENERAL_DRAWING_ACTION } from '@vellora/records/steps/fresh-steps.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { expect, test } from 'vitest'
import { bundledFreshTail } from '../bundled-recipes.ts'
import { hollowfernFiles } from '../storybook/sample-files.ts'
import { uploadedVideoRecipe } from './uploaded-video-recipe.ts'

/**
 * An unknown type of step then fails the parse, so a mistyped action cannot slip through.
 */
const strict = { refuseUnknownStepTypes: true }

test.each([
  { canLook: true, reads: ['clip_words/transcript.txt', 'clip/sheet.jpg'] },
  { canLook: false, reads: ['clip_words/transcript.txt'] },
])(
  'the words of an uploaded video are written from what the AI can take in: $reads',
  ({ canLook, reads }) => {
    // The quotation marks inside the name show that the prompt takes it as it is, without
    // escaping.
    const about = { page: 'The "Ladle"', pipeline: 'Soup' }
    const recipe = uploadedVideoRecipe(hollowfernFiles, { canLook, about })
    expect(parseRecipe(recipe, { ...strict, byHand: true })).toMatchObject({ ok: true })
    const words = recipe.steps.find(({ id }) => id === 'clip_text')
    expect(words?.reads).toEqual(reads)
    expect(words?.prompt).toContain('on the Page "The "Ladle"", in its Pipeline "Soup"')
    // The prompt and the reads have to agree: the AI is told that it cannot look exactly when the
    // sheet of frames is missing from its reads.
    expect(words?.prompt?.includes('You cannot look at pictures')).toBe(!canLook)
  },
)

const LINE = { id: 'line', kind: 'words', items: [{ text: 'Soup' }] } as const

// Size and length together make the kind of Post. A plain length is a video, held to numbers, and
// pages are pictures, held to a ratio: 1080 by 1350 is 4:5 and 1080 by 1920 is 9:16.
test.each<[string, Partial<Blueprint>, object]>([
  ['a Reel', { size: [1080, 1920], length: 5 }, { numbers: { MIN_SECONDS: 3, MAX_SECONDS: 90, W: 1080 } }],
  ['a Film', { size: [1920, 1080], length: 5 }, { numbers: { MIN_SECONDS: 3, W: 1920, H: 1080 } }],
  ['a carousel', { size: [1080, 1350], length: { pages: 2 } }, { measured: { RATIO: '4:5' } }],
  ['a Story', { size: [1080, 1920], length: { pages: 1 } }, { measured: { RATIO: '9:16' } }],
])('%s that was built without an Example can be made to its end', (_, shape, held) => {
  // The row's shape is spread last, so its size and length replace the ones written before it.
  const drawn: Recipe = {
    blueprint: { blueprint: 1, size: [1, 1], length: 5, parts: [LINE], ...shape },
    steps: [
      {
        id: 'drawing',
        name: 'Drawing',
        kind: 'built_in',
        settings: { action: GENERAL_DRAWING_ACTION },
        reads: [],
        writes: 'drawing/final.mp4',
      },
    ],
  }
  const recipe = withFreshTail(drawn, bundledFreshTail({ name: 'Soup', goal: '' }))
  expect(parseRecipe(recipe, strict)).toMatchObject({ ok: true })
  // Only the named settings are compared, so the check step may hold more than a row lists.
  expect(recipe.steps.find(({ kind }) => kind === 'check')?.settings).toMatchObject(held)
})
