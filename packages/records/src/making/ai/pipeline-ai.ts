import type { AiAccount, AiDefaults, ModelAndEffort } from '../../accounts/ai-accounts.ts'
import type { Recipe, Step } from '../../recipes/recipe.ts'

/** The Recipe's steps, each that an AI works on with the model and effort it runs with. */
export function withPipelineAi(
  { steps }: Pick<Recipe, 'steps'>,
  ai: AiDefaults['choices'],
  account: AiAccount,
): Pick<Recipe, 'steps'> {
  const isForAi = ({ kind }: Step) => kind === 'ai' || kind === 'check'
  return { steps: steps.map(step => (isForAi(step) ? { ...step, ...stepAiOf(step, ai[account]) } : step)) }
}

/** What a step names itself goes before what the Pipeline chose. */
export function stepAiOf(step: Pick<Step, 'model' | 'effort'>, chosen: ModelAndEffort): ModelAndEffort {
  return { model: step.model ?? chosen.model, effort: step.effort ?? chosen.effort }
}
