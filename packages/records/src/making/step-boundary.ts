import { isOneOf, isRecord, isText, isWholeBetween } from '../core/parsed.ts'
import type { MakingProgress } from './making-progress.ts'
import { MOST_SAVED_ACTIVE_MS } from './step-size.ts'
import {
  expectedStepMs,
  firstPostStepMs,
  LEARNING,
  type LearnedStepTimes,
  type TimedStep,
  timeLeft,
} from './step-times.ts'

/** Where a step may stand when the online service is told of it. */
export const STEP_BOUNDARY_PHASES = ['started', 'waiting', 'ended'] as const
type BoundaryPhase = (typeof STEP_BOUNDARY_PHASES)[number]

const MOST_BOUNDARY_STEPS = 200

/** What the online service is told at a step's start, wait and end. */
export type StepBoundary = {
  readonly step: { readonly id: string; readonly name: string }
  /** Its place in the Recipe, from 0. */
  readonly position: number
  readonly of: number
  readonly phase: BoundaryPhase
  readonly at: string
  /** The time left for the whole Post; null while it is not known. */
  readonly expectedMs: number | null
  /** The progress that other Members' screens draw. */
  readonly ring?: {
    readonly stepsMs: readonly (number | null)[]
    readonly workedMs: number
    readonly guessMs: number
  }
}

/** The step that a Post is at, as the Post sheet shows it. */
export type MakingStepNow = Pick<StepBoundary, 'step' | 'position' | 'of' | 'phase'> & {
  readonly leftMs: number | null
}

/** What to tell the online service of an event of a making; `undefined` when there is nothing new for the others. */
export function boundaryOf(
  event: MakingProgress,
  steps: readonly TimedStep[],
  learned: LearnedStepTimes,
): StepBoundary | undefined {
  const { phase, at, outcome, activeMs, size } = event
  const { id, name, position, of } = event.step
  const place = steps.findIndex(step => step.id === id)
  const next = place < 0 ? undefined : steps[place + 1]
  if (phase === 'working' || (phase === 'ended' && (outcome === 'failed' || !next))) return undefined
  const atHand =
    phase === 'ended' && next ? { step: next.id, workedMs: 0 } : { step: id, workedMs: activeMs, size }
  const left = phase === 'waiting' ? LEARNING : timeLeft(steps, learned, atHand)
  const isSameRecipe = steps.length === of && steps[position]?.id === id
  return {
    step: { id, name },
    position,
    of,
    phase,
    at,
    expectedMs: left.state === 'known' ? Math.round(left.ms) : null,
    ...(isSameRecipe && { ring: ringOf(event, steps, learned) }),
  }
}

export function readMakingStepNow(value: unknown): MakingStepNow | null {
  if (!isRecord(value) || !isRecord(value.step)) return null
  const { position, of, phase, leftMs } = value
  const { id, name } = value.step
  if (!isText(id) || !isText(name) || !isOneOf(STEP_BOUNDARY_PHASES, phase)) return null
  if (!isWholeBetween(of, 1, MOST_BOUNDARY_STEPS) || !isWholeBetween(position, 0, of - 1)) return null
  if (leftMs !== null && !isWholeBetween(leftMs, 0, MOST_SAVED_ACTIVE_MS)) return null
  return { step: { id, name }, position, of, phase, leftMs }
}

function ringOf(
  { step: { position }, activeMs, size }: MakingProgress,
  steps: readonly TimedStep[],
  learned: LearnedStepTimes,
): StepBoundary['ring'] {
  return {
    stepsMs: steps.map(
      ({ id }, place) => expectedStepMs(learned, id, place === position ? size : undefined) ?? null,
    ),
    workedMs: Math.max(0, Math.round(activeMs)),
    guessMs: firstPostStepMs(steps[position]),
  }
}
