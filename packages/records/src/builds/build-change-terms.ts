import { clamp } from '../core/clamp.ts'
import {
  BUILD_ESTIMATE_MINUTES,
  BUILD_PLAN_POSTS,
  BUILD_TRIES_MAX,
  type BuildTerms,
  type PriceLine,
} from '../planning/build-terms.ts'
import type { Step, StepKind } from '../recipes/recipe.ts'
import type { ChangeStart } from './build-change-start.ts'
import { AI_STEPS_PER_POST } from './build-takes.ts'

/** How long each kind of step takes, against the others, and the look at the end. */
const STEP_WEIGHT: Readonly<Record<StepKind, number>> = { ai: 3, tool: 2, built_in: 2, check: 0 }
const LOOK_WEIGHT = 2
/** A change of everything takes this much of a whole Build, which makes several tries. */
const SHARE_OF_A_BUILD = 0.6

export function changeTerms(
  steps: readonly Step[],
  { remade, aiSteps }: ChangeStart,
  computer: BuildTerms['computer'],
  price: readonly PriceLine[],
): BuildTerms {
  const all = weightOf(steps) + LOOK_WEIGHT
  const again = weightOf(steps.filter(({ id }) => remade.includes(id))) + LOOK_WEIGHT
  const share = Math.min(1, again / all)
  const estimate = BUILD_ESTIMATE_MINUTES[computer]
  const from = Math.max(1, Math.round(estimate.from * share * SHARE_OF_A_BUILD))
  const posts = Math.ceil((aiSteps + 1) / AI_STEPS_PER_POST)
  return {
    computer,
    minutes: { from, to: Math.max(from + 1, Math.round(estimate.to * share * SHARE_OF_A_BUILD)) },
    tries: BUILD_TRIES_MAX,
    planPosts: clamp(posts, 1, BUILD_PLAN_POSTS),
    price,
  }
}

function weightOf(steps: readonly Step[]): number {
  return steps.reduce((sum, { kind }) => sum + STEP_WEIGHT[kind], 0)
}
