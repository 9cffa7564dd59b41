import { isOneOf } from '../core/parsed.ts'
import type { Step } from '../recipes/recipe.ts'
import { CLIP_TAKE_ACTION } from './clip/clip-recipe.ts'
import { TALKING_CLIP_ACTION } from './talking/talking.ts'
import { UPLOADED_VIDEO_ACTION } from './uploaded/uploaded-video.ts'

const GIVEN_VIDEOS = [CLIP_TAKE_ACTION, UPLOADED_VIDEO_ACTION, TALKING_CLIP_ACTION]

/** Whether a Recipe's Posts are about what somebody's own video shows, and so take no idea and no theme. */
export function showsGivenVideo(steps: readonly Pick<Step, 'settings'>[]): boolean {
  return steps.some(({ settings }) => isOneOf(GIVEN_VIDEOS, settings.action))
}
