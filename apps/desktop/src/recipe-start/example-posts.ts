import { postsLine } from '@vellora/records/planning/compose/posts-line.ts'
import { examplesForFormat } from '@vellora/records/planning/example-formats.ts'
import { COMPOSED_ALIKE } from '@vellora/records/planning/fit/example-fit.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { loadExampleRecipe } from './example-maker.ts'

/** Any project will do: the Posts of an Example have the same in each. */
const PROJECT = { name: 'Pipeline', goal: '' }

/** What the Posts of an Example have and never have, asked of the Recipe that a Pipeline starts with. */
export async function examplePosts(example: ExampleId, composed?: string): Promise<string> {
  const { steps } = await loadExampleRecipe(example, PROJECT)
  return postsLine(example, steps, composed)
}

/** The same for the planning agent, of the Examples that make a Format. */
export async function postsOfFormat(format: PipelineFormat): Promise<string> {
  const lines = examplesForFormat(format).map(async example => {
    const composed = COMPOSED_ALIKE.includes(example)
      ? 'Where it is asked for, Vellora composes such Posts with these, so promise them'
      : undefined
    return `- ${example}. ${await examplePosts(example, composed)}`
  })
  return [
    'What the Posts of each Example of the Format have, as its steps make them:',
    ...(await Promise.all(lines)),
    'Where the Member wants it otherwise, never promise it in "post" or "goal", unless it is the very point of their wish: Vellora composes such Posts. Say in "unmet", in one plain sentence, what the Posts do instead and what the Member can do: where they set it, or what to ask for. (Length, colours and no music have keys of their own, and the card itself says what cannot be had of them.) Of a Recipe that Vellora builds fresh none of this holds.',
  ].join('\n')
}
