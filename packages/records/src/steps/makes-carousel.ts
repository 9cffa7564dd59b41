import type { Step } from '../recipes/recipe.ts'
import { stepTypeOf } from './step-types.ts'

/** Whether a Recipe's Posts have as many pictures as their Pipeline says. */
export function makesCarousel(steps: readonly Step[]): boolean {
  return steps.some(step => stepTypeOf(step)?.id === 'swipe_pictures')
}
