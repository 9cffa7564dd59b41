import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import { measureBlueprint } from '@vellora/records/blueprint/measure-blueprint.ts'
import type { MeasuredBlueprint } from '@vellora/records/blueprint/measured-blueprint.ts'
import type { FreeStepsFound } from '@vellora/records/builds/free-steps.ts'
import { type ReadResult, unreadable } from '@vellora/records/core/parsed.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import type { TextStyle } from '@vellora/records/text-style/text-style.ts'
import type { RunGate } from '../../runner/run-types.ts'

/** What a free check gets to judge a Drawing before `render` draws it. The run waits at the `gate` meanwhile. */
export type PlannedDrawing = {
  readonly gate: RunGate
  readonly render: Step
  readonly steps: readonly Step[]
  readonly textStyle: TextStyle
  readonly log: (line: string) => void
}

export type DrawingFound = Omit<FreeStepsFound, 'before' | 'measures'>

export const NO_READABLE_DRAWING =
  "This Post's Drawing has no Blueprint the free steps can read yet, so only the Materials check ran before it."

/** Measures a Blueprint whose sounds all last the whole video. Its one problem is the sentence of what was skipped. */
export function measureDrawn(
  blueprint: Blueprint,
  { frames, fps }: { readonly frames: number; readonly fps: number },
): ReadResult<MeasuredBlueprint> {
  const sounds = blueprint.parts
    .filter(({ kind }) => kind === 'sound')
    .map(({ id }) => [id, { seconds: frames / fps }])
  const measured = measureBlueprint(blueprint, { sounds: Object.fromEntries(sounds) })
  return measured.ok
    ? measured
    : unreadable(`The Post's Blueprint could not be measured: ${measured.problems.join(' ')}`)
}
