import type { Step } from '@vellora/records/recipes/recipe.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'

export type StepQuestion = Pick<Step, 'settings' | 'writes'> & {
  readonly prompt: string
  /** Files that the prompt names. Codex works on copies, and sees no others. */
  readonly inputs?: readonly string[]
  /** Where the answer is written. */
  readonly file: string
  /** What a failure calls the answer: "the AI's tour". */
  readonly what: string
  /** Whether it is told what a person asked of the step, and what its last answer was. */
  readonly isMadeAgain?: boolean
}

/** Asks the AI from inside a built-in step, in a session of its own. */
export async function askInStep(
  ai: StepExecutor,
  { id, name }: Step,
  context: StepContext,
  { file, what, inputs = [], isMadeAgain = false, ...question }: StepQuestion,
): Promise<unknown> {
  await ai(
    { id, name, kind: 'ai', reads: [], ...question },
    {
      ...context,
      inputs,
      output: file,
      resume: undefined,
      ...(!isMadeAgain && { note: undefined, lastAnswer: undefined, refused: undefined }),
    },
  )
  return readJsonFile(file, what)
}
