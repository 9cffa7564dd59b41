import { isCount, isNotNegative, isText, isTime } from '../core/parsed.ts'
import {
  by,
  cutTo,
  ifGiven,
  oneOf,
  onlyIf,
  orNull,
  type Read,
  readerOf,
  wholeBetween,
  wholeListOf,
} from '../core/shape.ts'
import type { MakingProgress } from './making-progress.ts'
import { PAUSE_STEP_MAX } from './paid/tool-pause.ts'
import { MOST_SAVED_ACTIVE_MS } from './step-size.ts'
import {
  expectedStepMs,
  firstPostStepMs,
  LEARNING,
  type LearnedStepTimes,
  type TimedStep,
  timeLeft,
} from './step-times.ts'

const isActiveMs = wholeBetween(0, MOST_SAVED_ACTIVE_MS)

/** Where a step may stand when the online service is told of it. */
export const STEP_BOUNDARY_PHASES = ['started', 'waiting', 'ended'] as const

const MOST_BOUNDARY_STEPS = 200
const isStepCount = wholeBetween(1, MOST_BOUNDARY_STEPS)
const stepText = cutTo(PAUSE_STEP_MAX, isText)

const STEP_NOW = {
  step: by(readerOf({ id: stepText, name: stepText })),
  /** Its place in the Recipe, from 0. */
  position: isCount,
  of: isStepCount,
  phase: oneOf(STEP_BOUNDARY_PHASES),
}
const readBoundary = readerOf({
  ...STEP_NOW,
  at: isTime,
  /** The time left for the whole Post; null while it is not known. */
  expectedMs: orNull(isActiveMs),
  /** The progress that other Members' screens draw. */
  ring: ifGiven(
    by(
      readerOf({
        stepsMs: wholeListOf(onlyIf(isNotNegativeOrNull), MOST_BOUNDARY_STEPS),
        workedMs: isNotNegative,
        guessMs: isNotNegative,
      }),
    ),
  ),
})
/** What the online service is told at a step's start, wait and end. */
export type StepBoundary = Read<typeof readBoundary>

const readNow = readerOf({ ...STEP_NOW, leftMs: orNull(isActiveMs) })
/** The step that a Post is at, as the Post sheet shows it. */
export type MakingStepNow = Read<typeof readNow>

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

export function readStepBoundary(value: unknown): StepBoundary | undefined {
  const boundary = readBoundary(value)
  return boundary && boundary.position < boundary.of ? boundary : undefined
}

export function readMakingStepNow(value: unknown): MakingStepNow | undefined {
  const now = readNow(value)
  return now && now.position < now.of ? now : undefined
}

function isNotNegativeOrNull(value: unknown): value is number | null {
  return value === null || isNotNegative(value)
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
