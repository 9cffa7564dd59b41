import { type Clock, systemClock } from '../base/clock.ts'
import { createListeners, type Remove } from '../base/listeners.ts'
import { isNotSignedIn, type OnlineAnswer, type OnlineService } from './online-service.ts'

/** How long the online service is left alone before it is asked whether it is back. */
const ASK_EVERY_MS = 10_000
const ASK_TIMEOUT_MS = 10_000

/** Answers of what stands before a service that does not answer itself. */
const FROM_A_GATEWAY: readonly number[] = [502, 503, 504, 520, 521, 522, 523, 524, 525, 526, 527]

/** Whether the online service is there, as the calls of a job find out. */
export type OnlinePresence = {
  /** How long it has been away so far, all its absences together. */
  readonly awayMs: () => number
  /** Called when an absence begins, and when it ends. */
  readonly onChange: (listener: (isAway: boolean) => void) => Remove
  /** Waits until the service is there, and returns whether it was away at some time since. */
  readonly wasAwaySince: (time: number) => Promise<boolean>
}

type WaitingServiceDeps = {
  /** Ends every wait. */
  readonly signal: AbortSignal
  readonly clock?: Clock
}

/**
 * An online service whose calls wait while it is away, for hours if need be, and are then sent again. A POST is not:
 * the first may have arrived. Its caller gets the lost answer, once the next call can work.
 */
export function waitingService(
  service: OnlineService,
  { signal, clock = systemClock }: WaitingServiceDeps,
): { readonly service: OnlineService; readonly presence: OnlinePresence } {
  const changes = createListeners<[isAway: boolean]>()
  let back: Promise<void> | undefined
  let awayFrom: number | undefined
  let lastAwayAt = -Infinity
  let awayBefore = 0

  const isThere = async () => !isAway(await service.send('GET', '/', { timeoutMs: ASK_TIMEOUT_MS }))

  async function waitUntilBack() {
    awayFrom = clock.now()
    changes.emit(true)
    do await clock.wait(ASK_EVERY_MS, signal)
    while (!signal.aborted && !(await isThere()))
    lastAwayAt = clock.now()
    awayBefore += Math.max(0, lastAwayAt - awayFrom)
    awayFrom = undefined
    back = undefined
    changes.emit(false)
  }

  /** Returns whether the service was away. */
  async function untilThere(): Promise<boolean> {
    if (!back && (signal.aborted || (await isThere()))) return false
    back ??= waitUntilBack()
    await back
    return true
  }

  return {
    service: {
      async send(method, path, options) {
        for (;;) {
          const answer = await service.send(method, path, options)
          if (!isAway(answer) || !(await untilThere())) return answer
          if (signal.aborted || method === 'POST') return answer
        }
      },
    },
    presence: {
      awayMs: () => awayBefore + (awayFrom === undefined ? 0 : Math.max(0, clock.now() - awayFrom)),
      onChange: changes.add,
      wasAwaySince: async time => (await untilThere()) || lastAwayAt >= time,
    },
  }
}

/** Nothing that the service itself said: it is down, or something stands in the way. */
function isAway(answer: OnlineAnswer): boolean {
  if (answer.kind === 'no_answer') return true
  return FROM_A_GATEWAY.includes(answer.status) || (answer.status === 401 && !isNotSignedIn(answer))
}
