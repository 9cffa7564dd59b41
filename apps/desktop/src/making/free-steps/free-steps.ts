/*
 * Builds the check that runs while a paid step waits at its gate. It judges the planned Drawing by
 * the kind of render in the Recipe, measures the sounds made before the gate, and joins both into
 * one report. Either half can stop the Post.
 */
import { type FreeStepsReport, freeStepsReport, soundMadeBy } from '@vellora/records/builds/free-steps.ts'
import { MOTION_PROMO_RENDER_ACTION } from '@vellora/records/compositions/motion-promo/motion-promo-render.ts'
import { STORYBOOK_RENDER_ACTION } from '@vellora/records/compositions/reel/storybook-render.ts'
import { LYRIC_RENDER_ACTION } from '@vellora/records/footage/lyric/lyric-render.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import type { TextStyle } from '@vellora/records/text-style/text-style.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import type { RunGate } from '../../runner/run-types.ts'
import { promoFreeSteps, promoNarrationFreeSteps, storybookFreeSteps } from './free-steps-captions.ts'
import { installedLyricDrawing, type LyricDrawing, lyricFreeSteps } from './free-steps-lyric.ts'
import { soundsMadeBefore } from './free-steps-sounds.ts'
import { type DrawingFound, NO_READABLE_DRAWING, type PlannedDrawing } from './planned-drawing.ts'

export type FreeStepsDeps = {
  readonly recipe: Pick<Recipe, 'steps'>
  readonly textStyle: TextStyle
  /** The installed one unless given. */
  readonly lyricDrawing?: LyricDrawing
  /** Without it no sound is measured. */
  readonly ffmpeg?: FfmpegPrograms
  readonly log?: (line: string) => void
}

/** Makes the runner's free check of what the Post has so far, which comes before each paid step. */
export function freeStepsFor(deps: FreeStepsDeps): (gate: RunGate) => Promise<FreeStepsReport> {
  const { recipe, ffmpeg, log = () => {} } = deps
  return async gate => {
    const before = gate.step.id
    const drawing = freeStepsReport({ before, ...(await checkDrawing(deps, gate, log)) })
    // The gate's step is left out, as it has not run yet: position 2 gives the steps at 0 and 1.
    const earlier = recipe.steps.slice(0, gate.position)
    const measures = ffmpeg ? await soundsMadeBefore(earlier, gate, ffmpeg, log) : []
    const sounds = freeStepsReport({ before, measures })
    // The fields not named here, such as `skipped`, stay those of the drawing report. `passed`
    // needs both halves, and the drawing's findings come first.
    return {
      ...drawing,
      passed: drawing.passed && sounds.passed,
      findings: [...drawing.findings, ...sounds.findings],
    }
  }
}

async function checkDrawing(
  { recipe: { steps }, textStyle, lyricDrawing }: FreeStepsDeps,
  gate: RunGate,
  log: PlannedDrawing['log'],
): Promise<DrawingFound> {
  // Pairs each render action with its check. The installed lyric code is looked up inside the
  // function, so other Recipes don't pay for that search. Before the voice step a promo has its
  // narration judged, and at other gates the whole promo.
  const checks: readonly (readonly [action: string, (drawing: PlannedDrawing) => Promise<DrawingFound>])[] = [
    [LYRIC_RENDER_ACTION, drawing => lyricFreeSteps(drawing, lyricDrawing ?? installedLyricDrawing())],
    [
      MOTION_PROMO_RENDER_ACTION,
      soundMadeBy(gate.step) === 'voice' ? promoNarrationFreeSteps : promoFreeSteps,
    ],
    [STORYBOOK_RENDER_ACTION, storybookFreeSteps],
  ]
  // The order of the table decides: the first action with a built-in render in the Recipe is
  // checked, and the rest are not tried.
  for (const [action, check] of checks) {
    const render = steps.find(({ kind, settings }) => kind === 'built_in' && settings.action === action)
    if (render) return check({ gate, render, steps, textStyle, log })
  }
  return { skipped: [NO_READABLE_DRAWING] }
}
