import { CLIP_FRAMING_ACTION, CLIP_TAKE_ACTION } from '@vellora/records/footage/clip/clip-recipe.ts'
import { type ClipFramingDeps, clipFramingStep } from './clip-framing-step.ts'
import { type ClipTakeDeps, clipTakeStep } from './clip-take-step.ts'

export function clipActions(deps: ClipTakeDeps & ClipFramingDeps) {
  return { [CLIP_TAKE_ACTION]: clipTakeStep(deps), [CLIP_FRAMING_ACTION]: clipFramingStep(deps) }
}
