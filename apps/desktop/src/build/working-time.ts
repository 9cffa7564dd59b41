import type { BUILD_END_REASONS } from '@vellora/records/builds/build-record-shape.ts'
import type { BuildTurnRequest, BuildWait } from '@vellora/records/builds/build-turn.ts'

export type EndReason = (typeof BUILD_END_REASONS)[number]

/** Settles when the host lets the work go on, or when the signal aborts. */
export type HostTurn = (
  asked: BuildTurnRequest,
  waiting: (wait: BuildWait) => void,
  signal: AbortSignal,
) => Promise<void>

/** The time budget of a Build or of its takes. Waiting for a turn does not count against it. */
export type WorkingTime = {
  /** Aborts when the work halts: it was stopped, or its time is up. */
  readonly halted: AbortSignal
  /** The first reason that was given for ending. */
  readonly why: () => EndReason | undefined
  /** Notes a reason for ending, and lets what is under way finish. */
  readonly endFor: (why: EndReason) => void
  readonly workedMs: () => number
  /** Returns whether the time is up. */
  readonly haltIfTimeIsUp: () => boolean
  readonly waitTurn: (
    about: Omit<BuildTurnRequest, 'leftMs'>,
    waiting?: (wait: BuildWait) => void,
  ) => Promise<void>
  /** Halts the work when its time runs out under a step. Every wait for a turn disarms it. */
  readonly armWatch: () => void
  readonly disarmWatch: () => void
}

export function startWorkingTime(limitMs: number, stop: AbortSignal, turn?: HostTurn): WorkingTime {
  const halting = new AbortController()
  let why: EndReason | undefined
  let spentMs = 0
  let resumedAt = Date.now()
  let watch: NodeJS.Timeout | undefined

  const workedMs = () => spentMs + Date.now() - resumedAt
  const leftMs = () => Math.max(0, limitMs - workedMs())
  const disarmWatch = () => clearTimeout(watch)

  function halt(reason: EndReason) {
    why ??= reason
    halting.abort()
  }

  function haltIfTimeIsUp(): boolean {
    const isUp = leftMs() === 0
    if (isUp) halt('time')
    return isUp
  }

  function armWatch() {
    disarmWatch()
    // A timer may fire a moment before the wall clock agrees.
    watch = setTimeout(() => haltIfTimeIsUp() || armWatch(), leftMs())
  }

  if (stop.aborted) halt('stopped')
  stop.addEventListener('abort', () => halt('stopped'), { once: true })

  return {
    halted: halting.signal,
    why: () => why,
    endFor(reason) {
      why ??= reason
    },
    workedMs,
    haltIfTimeIsUp,
    async waitTurn(about, waiting = () => {}) {
      const worked = workedMs()
      disarmWatch()
      // A turn that cannot be had must not end the work.
      await turn?.({ ...about, leftMs: leftMs() }, waiting, stop).catch(() => {})
      spentMs = worked
      resumedAt = Date.now()
    },
    armWatch,
    disarmWatch,
  }
}
