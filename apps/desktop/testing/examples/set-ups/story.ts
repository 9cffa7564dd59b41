import { storyRecipe } from '@vellora/examples/story/story-recipe.ts'
import { STORY_VIDEO_RULES } from '@vellora/records/checks/steps/story-video-checks.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = { name: 'Fresh now', goal: 'What is warm on the shelf of our bakery right now.' }

export const setUp: SetUp = {
  languages: ['en'],
  pipeline: ({ short }) => ({
    example: 'story',
    pipeline: { ...ABOUT, format: 'story', storyKind: 'video' },
    recipe: storyRecipe({
      about: ABOUT,
      kind: 'video',
      ...(short && { seconds: STORY_VIDEO_RULES.minSeconds }),
    }),
  }),
}
