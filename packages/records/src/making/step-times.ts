import { median } from '../core/median.ts'
import { allRead, fieldsOf, isRecord, isWholeBetween, type ReadResult, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { TRANSCRIBE_ACTION } from '../steps/transcribe-step.ts'
import {
  MOST_SAVED_ACTIVE_MS,
  readStepSize,
  type StepSize,
  type StepSizeUnit,
  stepResultIsSaved,
} from './step-size.ts'

/** How many of a Pipeline's last Posts its times are learned from. */
export const PAST_POSTS_LIMIT = 10

const FIRST_POST_AI_MS = 180_000
const FIRST_POST_TRANSCRIBE_MS = 60_000
const FIRST_POST_ELEVENLABS_MS = 30_000
const FIRST_POST_OTHER_MS = 60_000

/** How long a step worked on a Post, and how big a thing it made. */
export type PastStep = { readonly step: string; readonly activeMs: number; readonly size?: StepSize }
export type PastPost = { readonly postId: string; readonly steps: readonly PastStep[] }

export type LearnedStepTime = {
  readonly step: string
  /** On how many Posts it worked. */
  readonly posts: number
  readonly typicalMs: number
  readonly perUnit?: { readonly unit: StepSizeUnit; readonly ms: number }
}
export type LearnedStepTimes = readonly LearnedStepTime[]

/** What the time left is worked out from. */
export type TimedStep = {
  readonly id: string
  readonly kind: string
  readonly tool?: string
  readonly settings: Readonly<Record<string, unknown>>
}

/** The step that a Post is at. */
export type StepAtHand = {
  readonly step: string
  readonly workedMs: number
  readonly size?: StepSize
  /** A time left that was measured from the step's own progress. */
  readonly measuredMs?: number
}

type KnownTimeLeft = {
  readonly state: 'known'
  readonly ms: number
  /** What is left of the step at hand. */
  readonly stepMs: number
  readonly afterMs: number
  readonly longerThanUsual: boolean
}

export type TimeLeft = { readonly state: 'learning' } | KnownTimeLeft

export const LEARNING = { state: 'learning' } as const satisfies TimeLeft

/** Reads the online service's answer about a Pipeline's last Posts. */
export function readPastPosts(body: unknown, pipelineId: string): ReadResult<readonly PastPost[]> {
  if (!isRecord(body)) {
    return unreadable(t("The online service's answer is not a list of a Pipeline's last Posts."))
  }
  const posts = Array.isArray(body.posts)
    ? allRead(Array.from(body.posts, (post, index) => readPost(post, index + 1)))
    : unreadable(t("The answer does not list the Pipeline's Posts."))
  if (body.pipelineId === pipelineId) return posts
  const other = t('The online service answered with the Posts of another Pipeline than the one asked for.')
  return { ok: false, problems: [other, ...(posts.ok ? [] : posts.problems)] }
}

/** Learns how long each step takes from how long it took. A step that never worked is not learned. */
export function learnStepTimes(posts: readonly PastPost[]): LearnedStepTimes {
  const samples = new Map<string, PastStep[]>()
  for (const past of posts.slice(0, PAST_POSTS_LIMIT).flatMap(({ steps }) => steps)) {
    if (past.activeMs === 0) continue
    const sameStep = samples.get(past.step)
    if (sameStep) sameStep.push(past)
    else samples.set(past.step, [past])
  }
  return Array.from(samples, ([step, worked]) => {
    const perUnit = timePerUnit(worked)
    const typicalMs = Math.round(median(worked.map(({ activeMs }) => activeMs)))
    return { step, posts: worked.length, typicalMs, ...(perUnit && { perUnit }) }
  })
}

/** How long a step usually takes, for the size of its result where that is known. */
export function expectedStepMs(learned: LearnedStepTimes, step: string, size?: StepSize): number | undefined {
  const time = learned.find(known => known.step === step)
  if (!time) return undefined
  const { typicalMs, perUnit } = time
  const isSized = size !== undefined && size.count > 0 && perUnit?.unit === size.unit
  return isSized ? Math.round(perUnit.ms * size.count) : typicalMs
}

/** How long a Post still takes. It stays unknown while a step that matters was never timed. */
export function timeLeft(steps: readonly TimedStep[], learned: LearnedStepTimes, live: StepAtHand): TimeLeft {
  const position = steps.findIndex(({ id }) => id === live.step)
  const step = steps[position]
  const now = step && leftOfStep(step, learned, live)
  const afterMs = neededFor(steps.slice(position + 1), learned)
  if (!now || afterMs === undefined) return LEARNING
  return { state: 'known', ms: now.stepMs + afterMs, afterMs, ...now }
}

/** What a step is taken to need before any of the Pipeline's Posts is made. */
export function firstPostStepMs(step: Omit<TimedStep, 'id'> | undefined): number {
  if (step?.kind === 'ai') return FIRST_POST_AI_MS
  if (step?.kind === 'built_in' && step.settings.action === TRANSCRIBE_ACTION) return FIRST_POST_TRANSCRIBE_MS
  return step?.kind === 'tool' && step.tool === 'elevenlabs' ? FIRST_POST_ELEVENLABS_MS : FIRST_POST_OTHER_MS
}

function leftOfStep(
  step: TimedStep,
  learned: LearnedStepTimes,
  { workedMs, measuredMs, size }: StepAtHand,
): Pick<KnownTimeLeft, 'stepMs' | 'longerThanUsual'> | undefined {
  if (measuredMs !== undefined) return { stepMs: Math.max(0, Math.round(measuredMs)), longerThanUsual: false }
  const expectedMs = expectedStepMs(learned, step.id, size)
  if (expectedMs !== undefined) {
    return { stepMs: Math.max(0, expectedMs - workedMs), longerThanUsual: workedMs > expectedMs }
  }
  return stepResultIsSaved(step) ? undefined : { stepMs: 0, longerThanUsual: false }
}

/** What steps to come need together; `undefined` when one was never timed. An upload that never was counts as 0. */
function neededFor(steps: readonly TimedStep[], learned: LearnedStepTimes): number | undefined {
  let sum = 0
  for (const step of steps) {
    const expectedMs = expectedStepMs(learned, step.id)
    if (expectedMs === undefined && stepResultIsSaved(step)) return undefined
    sum += expectedMs ?? 0
  }
  return sum
}

function timePerUnit(worked: readonly PastStep[]): LearnedStepTime['perUnit'] {
  const sized = worked.flatMap(({ activeMs, size }) => (size && size.count > 0 ? [{ activeMs, size }] : []))
  const unit = sized[0]?.size.unit
  if (!unit) return undefined
  const sameUnit = sized.filter(({ size }) => size.unit === unit)
  return { unit, ms: median(sameUnit.map(({ activeMs, size }) => activeMs / size.count)) }
}

function readPost(value: unknown, place: number): ReadResult<PastPost> {
  const where = t('Post {number} of the answer', { number: place })
  if (!isRecord(value) || !isRecordId(value.postId)) return unreadable(t('{where} has no id.', { where }))
  if (!Array.isArray(value.steps)) return unreadable(t('{where} does not list its steps.', { where }))
  const seen = new Set<string>()
  const steps = allRead(
    Array.from(value.steps, (step, index) => {
      const label = t('Step {number} of {where}', { number: index + 1, where })
      const read = readPastStep(step, label, seen)
      if (read.ok) seen.add(read.value.step)
      return read
    }),
  )
  return steps.ok ? { ok: true, value: { postId: value.postId, steps: steps.value } } : steps
}

function readPastStep(value: unknown, label: string, seen: ReadonlySet<string>): ReadResult<PastStep> {
  const { step, activeMs, size } = fieldsOf(value)
  if (!isRecordId(step)) return unreadable(t('{label} has no step id.', { label }))
  if (seen.has(step)) return unreadable(t('{label} names the step {step} twice.', { label, step }))
  if (!isWholeBetween(activeMs, 0, MOST_SAVED_ACTIVE_MS)) {
    return unreadable(
      t('{label} has a time that is not a whole number of milliseconds from 0 to {most}.', {
        label,
        most: MOST_SAVED_ACTIVE_MS,
      }),
    )
  }
  if (size === undefined || size === null) return { ok: true, value: { step, activeMs } }
  const read = readStepSize(size)
  return read.ok
    ? { ok: true, value: { step, activeMs, size: read.value } }
    : { ok: false, problems: read.problems.map(problem => `${label}: ${problem}`) }
}
