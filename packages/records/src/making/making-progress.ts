import { clamp } from '../core/clamp.ts'
import { filledText, isNotNegative, isNumber, isOneOf, isString, isText, isTime } from '../core/parsed.ts'
import { by, oneOf, optional, type Read, readerOf, wholeBetween, within } from '../core/shape.ts'
import { TOOL_PAUSE_KINDS } from './paid/tool-pause.ts'
import { MOST_SAVED_ACTIVE_MS, readStepSize, STEP_SIZE_UNITS } from './step-size.ts'

export const MAKING_PHASES = ['started', 'working', 'waiting', 'ended'] as const

/** What a step may wait for within its making, which then goes on by itself. */
const WAITS_WITHIN = ['retry', 'online_service'] as const
export const WAITS_FOR = [
  ...WAITS_WITHIN,
  'ai_usage',
  ...TOOL_PAUSE_KINDS,
  'cost_approval',
  'grok_plates',
] as const

export const MAKING_OUTCOMES = ['ran', 'failed'] as const

const MOST_NOTE_LENGTH = 200
const TIMED_WAITS = ['ai_usage', 'grok_plates'] as const

const readOwnProgress = readerOf({
  /** The part that is done, from 0 to 1. */
  fill: optional(by(fill => (isNumber(fill) ? clamp(fill, 0, 1) : undefined))),
  count: optional(by(readCount)),
  /** How long it still needs. */
  etaMs: optional(by(ms => (isNotNegative(ms) ? Math.min(Math.round(ms), MOST_SAVED_ACTIVE_MS) : undefined))),
  note: optional(by(readNote)),
  /** Said in place of the note once the step takes longer than usual. */
  slowNote: optional(by(readNote)),
})
/** What a step says of its own progress. */
export type StepProgress = Read<typeof readOwnProgress>

const readStepCount = readerOf({
  unit: oneOf(STEP_SIZE_UNITS),
  done: wholeBetween(0),
  total: wholeBetween(1),
})

const readPlace = readerOf({
  id: isText,
  name: isString,
  position: wholeBetween(0),
  of: wholeBetween(1),
})

const readReport = readerOf({
  postId: isText,
  version: wholeBetween(1),
  /** The position counts from 0. */
  step: by(value => {
    const step = readPlace(value)
    return step && step.position < step.of ? step : undefined
  }),
  phase: oneOf(MAKING_PHASES),
  at: isTime,
  startedAt: isTime,
  /** How long the step has worked, all its tries together. */
  activeMs: wholeBetween(0, MOST_SAVED_ACTIVE_MS),
  /** The share of `activeMs` that earlier tries worked: `fill` starts again at 0 on each try. */
  workedBefore: optional(wholeBetween(1)),
  size: optional(within(readStepSize)),
  progress: optional(by(readStepProgress)),
  wait: optional(oneOf(WAITS_FOR)),
  resumesAt: optional(isTime),
  /** What failed before a retry. */
  why: optional(isText),
  whyHe: optional(isText),
  outcome: optional(oneOf(MAKING_OUTCOMES)),
})

/** How far the making of a Post has got. */
export type MakingProgress = Read<typeof readReport>

/** A step of a Post said something, or the Post's making on this Computer ended. */
export type MakingProgressChange =
  | { readonly kind: 'event'; readonly event: MakingProgress }
  | { readonly kind: 'over'; readonly postId: string }

/** Whether the making has ended at a wait. */
export function endsTheMaking(wait: MakingProgress['wait']): boolean {
  return !isOneOf(WAITS_WITHIN, wait)
}

export function readMakingProgress(value: unknown): MakingProgress | undefined {
  const report = readReport(value)
  if (!report) return undefined
  const { workedBefore, resumesAt, why, whyHe, ...progress } = report
  const { activeMs, wait } = progress
  return {
    ...progress,
    ...(workedBefore !== undefined && workedBefore <= activeMs && { workedBefore }),
    ...(resumesAt !== undefined && isOneOf(TIMED_WAITS, wait) && { resumesAt }),
    ...(why !== undefined && wait === 'retry' && { why, ...(whyHe !== undefined && { whyHe }) }),
  }
}

/** What can be read of a step's own progress; `undefined` when that is nothing. */
export function readStepProgress(value: unknown): StepProgress | undefined {
  const progress = readOwnProgress(value)
  return progress && Object.keys(progress).length > 0 ? progress : undefined
}

function readCount(value: unknown): Read<typeof readStepCount> | undefined {
  const count = readStepCount(value)
  return count && { ...count, done: Math.min(count.done, count.total) }
}

/** A longer note is left out, since its start alone could say something else. */
function readNote(value: unknown): string | undefined {
  const note = filledText(value)
  return note !== undefined && note.length <= MOST_NOTE_LENGTH ? note : undefined
}
