import { clamp } from '../core/clamp.ts'
import { isNumber, isOneOf, isRecord, isText, isTime, isWholeBetween } from '../core/parsed.ts'
import { TOOL_PAUSE_KINDS } from './paid/tool-pause.ts'
import {
  MOST_SAVED_ACTIVE_MS,
  readStepSize,
  STEP_SIZE_UNITS,
  type StepSize,
  type StepSizeUnit,
} from './step-size.ts'

export const MAKING_PHASES = ['started', 'working', 'waiting', 'ended'] as const

/** What a step may wait for. Only before a retry does the making go on by itself. */
export const WAITS_FOR = ['retry', 'ai_usage', ...TOOL_PAUSE_KINDS, 'cost_approval', 'grok_plates'] as const

export const MAKING_OUTCOMES = ['ran', 'failed'] as const

const MOST_NOTE_LENGTH = 200
const TIMED_WAITS = ['ai_usage', 'grok_plates'] as const

/** What a step says of its own progress. */
export type StepProgress = {
  /** The part that is done, from 0 to 1. */
  readonly fill?: number
  readonly count?: { readonly unit: StepSizeUnit; readonly done: number; readonly total: number }
  /** How long it still needs. */
  readonly etaMs?: number
  readonly note?: string
  /** Said in place of the note once the step takes longer than usual. */
  readonly slowNote?: string
}

/** How far the making of a Post has got. */
export type MakingProgress = {
  readonly postId: string
  readonly version: number
  /** The position counts from 0. */
  readonly step: {
    readonly id: string
    readonly name: string
    readonly position: number
    readonly of: number
  }
  readonly phase: (typeof MAKING_PHASES)[number]
  readonly at: string
  readonly startedAt: string
  /** How long the step has worked, all its tries together. */
  readonly activeMs: number
  /** The share of `activeMs` that earlier tries worked: `fill` starts again at 0 on each try. */
  readonly workedBefore?: number
  readonly size?: StepSize
  readonly progress?: StepProgress
  readonly wait?: (typeof WAITS_FOR)[number]
  readonly resumesAt?: string
  /** What failed before a retry. */
  readonly why?: string
  readonly outcome?: (typeof MAKING_OUTCOMES)[number]
}

/** A step of a Post said something, or the Post's making on this Computer ended. */
export type MakingProgressChange =
  | { readonly kind: 'event'; readonly event: MakingProgress }
  | { readonly kind: 'over'; readonly postId: string }

export function readMakingProgress(value: unknown): MakingProgress | undefined {
  if (!isRecord(value)) return undefined
  const { postId, version, phase, at, startedAt, activeMs, workedBefore, wait, resumesAt, why, outcome } =
    value
  const step = readStep(value.step)
  if (!step || !isText(postId) || !isWholeBetween(version, 1) || !isOneOf(MAKING_PHASES, phase)) {
    return undefined
  }
  if (!isTime(at) || !isTime(startedAt) || !isWholeBetween(activeMs, 0, MOST_SAVED_ACTIVE_MS))
    return undefined
  const size = readStepSize(value.size)
  const progress = readStepProgress(value.progress)
  return {
    postId,
    version,
    step,
    phase,
    at,
    startedAt,
    activeMs,
    ...(isWholeBetween(workedBefore, 1, activeMs) && { workedBefore }),
    ...(size.ok && { size: size.value }),
    ...(progress && { progress }),
    ...(isOneOf(WAITS_FOR, wait) && { wait }),
    ...(isOneOf(TIMED_WAITS, wait) && isTime(resumesAt) && { resumesAt }),
    ...(wait === 'retry' && isText(why) && { why }),
    ...(isOneOf(MAKING_OUTCOMES, outcome) && { outcome }),
  }
}

/** What can be read of a step's own progress; `undefined` when that is nothing. */
export function readStepProgress(value: unknown): StepProgress | undefined {
  if (!isRecord(value)) return undefined
  const { fill, etaMs } = value
  const count = readCount(value.count)
  const note = readNote(value.note)
  const slowNote = readNote(value.slowNote)
  const progress: StepProgress = {
    ...(isNumber(fill) && { fill: clamp(fill, 0, 1) }),
    ...(count && { count }),
    ...(isNumber(etaMs) && etaMs >= 0 && { etaMs: Math.min(Math.round(etaMs), MOST_SAVED_ACTIVE_MS) }),
    ...(note && { note }),
    ...(slowNote && { slowNote }),
  }
  return Object.keys(progress).length > 0 ? progress : undefined
}

function readStep(value: unknown): MakingProgress['step'] | undefined {
  if (!isRecord(value)) return undefined
  const { id, name, position, of } = value
  if (!isText(id) || typeof name !== 'string' || !isWholeBetween(of, 1)) return undefined
  return isWholeBetween(position, 0, of - 1) ? { id, name, position, of } : undefined
}

function readCount(value: unknown): StepProgress['count'] {
  if (!isRecord(value)) return undefined
  const { unit, done, total } = value
  if (!isOneOf(STEP_SIZE_UNITS, unit) || !isWholeBetween(done, 0) || !isWholeBetween(total, 1))
    return undefined
  return { unit, done: Math.min(done, total), total }
}

/** A longer note is left out, since its start alone could say something else. */
function readNote(value: unknown): string | undefined {
  const note = typeof value === 'string' ? value.trim() : ''
  return note.length <= MOST_NOTE_LENGTH ? note : undefined
}
