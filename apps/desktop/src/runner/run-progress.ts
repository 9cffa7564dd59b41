import { sameJson } from '@vellora/records/core/same-json.ts'
import {
  type MakingProgress,
  readStepProgress,
  type StepProgress,
} from '@vellora/records/making/making-progress.ts'
import { notifyWatcher } from './notify-watcher.ts'
import { entryOf, type RunState } from './run-state.ts'
import type { StepEvent } from './run-types.ts'

/** The least time between two reports of a step's progress that are sent on. */
export const PROGRESS_EVERY_MS = 250

type EventDetails = Pick<MakingProgress, 'progress' | 'wait' | 'resumesAt' | 'why' | 'whyHe' | 'outcome'>

/** Sends the progress events of one try of a step. */
export type TryProgress = {
  readonly started: () => void
  /** Sends a step's report on, unless it says nothing new or the last one has only just gone. */
  readonly report: (report: unknown) => void
  /** The journal has a new size of the step. */
  readonly sized: () => void
  readonly waiting: (wait: NonNullable<MakingProgress['wait']>, resumesAt?: string) => void
  /** The step failed for a reason that may pass, and is tried again. */
  readonly waitsToRetry: (why: string, whyHe?: string) => void
  readonly ended: (outcome: NonNullable<MakingProgress['outcome']>) => void
  /** Ignores later reports. Returns how long the step has worked, all its tries together. */
  readonly stop: () => number
}

export function tryProgress(
  run: RunState,
  position: number,
  { startedAt, workedBefore }: { readonly startedAt: string; readonly workedBefore: number },
): TryProgress {
  const { clock, options, steps } = run
  const { presence } = options
  const beganAt = clock.now()
  const awayBefore = presence?.awayMs() ?? 0
  const unfollow = presence?.onChange(isAway => {
    if (isAway) emit('waiting', { wait: 'online_service' })
    else emit('working', last && { progress: last })
  })
  let worked: number | undefined
  let last: StepProgress | undefined
  let sent: StepProgress | undefined
  let sentAt = -Infinity

  // Never negative, also when the clock was set back: a reader would refuse that.
  const awayMs = () => (presence?.awayMs() ?? 0) - awayBefore
  const activeMs = () => worked ?? Math.round(workedBefore + Math.max(0, clock.now() - beganAt - awayMs()))

  function emit(phase: MakingProgress['phase'], details: EventDetails = {}) {
    const step = steps[position]
    if (!options.onProgress || !step) return
    const size = entryOf(run.journal(), step.id)?.size
    const event: StepEvent = {
      step: { id: step.id, name: step.name, position, of: steps.length },
      phase,
      at: new Date(clock.now()).toISOString(),
      startedAt,
      activeMs: activeMs(),
      ...(workedBefore > 0 && { workedBefore: Math.round(workedBefore) }),
      ...(size && { size }),
      ...details,
    }
    void notifyWatcher(options.onProgress, event)
  }

  function send() {
    sent = last
    sentAt = clock.now()
    emit('working', last && { progress: last })
  }

  return {
    started: () => emit('started'),
    report(report) {
      const progress = readStepProgress(report)
      if (!progress || worked !== undefined) return
      last = progress
      if (sameJson(progress, sent)) return
      const isNews = isComplete(progress) || (progress.note !== undefined && progress.note !== sent?.note)
      // The clock may have been set back since.
      if (isNews || Math.abs(clock.now() - sentAt) >= PROGRESS_EVERY_MS) send()
    },
    sized: () => worked === undefined && send(),
    waiting: (wait, resumesAt) => emit('waiting', { wait, ...(resumesAt && { resumesAt }) }),
    waitsToRetry: (why, whyHe) => emit('waiting', { wait: 'retry', why, ...(whyHe && { whyHe }) }),
    ended: outcome => emit('ended', { outcome }),
    stop() {
      worked = activeMs()
      unfollow?.()
      return worked
    },
  }
}

function isComplete({ fill, count }: StepProgress): boolean {
  return fill === 1 || (count !== undefined && count.done === count.total)
}
