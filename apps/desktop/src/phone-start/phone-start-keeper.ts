import { COST_MAY_HAVE_CHANGED, type PhoneStart } from '@vellora/records/making/phone-starts.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { CostOkSource } from '../cost-ok/cost-ok-source.ts'
import type { HomeKeeper } from '../home/home-keeper.ts'
import { createReadLoop, type ReadLoop, type ReadLoopDeps } from '../keepers/read-loop.ts'
import { CostOkError } from '../session/cost-ok-error.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { PhoneAnswer, PhoneStartSource } from './phone-start-source.ts'

const DEFAULT_POLL_MS = 60_000
const DEFAULT_RETRY_MS = 15_000
/** How often a cost is tried for before the phone is told that there is none. */
const TRIES = 3
const NO_AI =
  'Vellora makes Posts with Claude, which is not connected on that computer. Connect it there, then start the Post again.'

export type PhoneStartKeeperDeps = Pick<ReadLoopDeps, 'session'> & {
  readonly home: Pick<HomeKeeper, 'onPageChanged'>
  readonly source: PhoneStartSource
  /** The phone's own, which remembers what it showed: the window may have shown another cost since. */
  readonly costOk: Pick<CostOkSource, 'forPost' | 'totalsShown'>
  /** The same in Hebrew: the phone's language need not be this Computer's. */
  readonly hebrewReceipt?: CostOkSource['forPost']
  /** Whether this Computer has an AI Account to make Posts with. */
  readonly hasAi: () => Promise<boolean>
  readonly pickUp: (postId: string) => Promise<void>
  readonly pollEveryMs?: number
  readonly retryAfterMs?: number
  readonly logger?: WarningLog
}

/** Tells the Member's phone what a Post costs on this Computer, and picks it up once they said OK there. */
export function createPhoneStartKeeper(deps: PhoneStartKeeperDeps): Pick<ReadLoop, 'refresh' | 'stop'> {
  const { session, home, source, pollEveryMs = DEFAULT_POLL_MS, retryAfterMs = DEFAULT_RETRY_MS } = deps
  const { warn } = createWarnings(deps.logger)
  const done = new Set<string>()
  const tries = new Map<string, number>()

  const loop = createReadLoop({
    session,
    read,
    retryAfterMs,
    failed: error => warn(`Could not answer what the phone asked to pick up: ${describeFailure(error)}`),
    release() {
      done.clear()
      tries.clear()
    },
  })
  const unfollowHome = home.onPageChanged(({ change }) => {
    if (change === 'posts') void loop.refresh()
  })

  async function read(hasSignedOut: () => boolean): Promise<number | undefined> {
    let waitMs = pollEveryMs
    for (const ask of await source.asks()) {
      if (hasSignedOut()) return undefined
      const key = `${ask.postId} ${ask.askedAt}${ask.ok ? ':ok' : ''}`
      if (done.has(key)) continue
      if (ask.ok) {
        done.add(key)
        await pickUp(ask)
        continue
      }
      const reply = await costOf(ask, key)
      if (hasSignedOut()) return undefined
      if (!reply) {
        waitMs = retryAfterMs
        continue
      }
      await source.answer(ask, reply)
      done.add(key)
      tries.delete(key)
    }
    return waitMs
  }

  /** Returns `undefined` while another try may still bring the cost. */
  async function costOf({ postId }: PhoneStart, key: string): Promise<PhoneAnswer | undefined> {
    try {
      if (!(await deps.hasAi())) return { refused: NO_AI }
      const receipt = await deps.costOk.forPost(postId)
      const hebrew = await deps.hebrewReceipt?.(postId)
      return hebrew ? { receipt, hebrew } : { receipt }
    } catch (error) {
      const count = (tries.get(key) ?? 0) + 1
      tries.set(key, count)
      const isWorded = error instanceof CostOkError
      if (count < TRIES && (!isWorded || error.retryable)) {
        warn(
          `The cost of Post ${postId} for the phone could not be worked out yet: ${describeFailure(error)}`,
        )
        return undefined
      }
      return {
        refused: isWorded
          ? error.message
          : `This computer could not work out what it costs: ${describeFailure(error)}`,
      }
    }
  }

  async function pickUp(ask: PhoneStart) {
    try {
      // Vellora has started anew since.
      if (!deps.costOk.totalsShown({ postId: ask.postId })) throw new Error(COST_MAY_HAVE_CHANGED)
      await deps.pickUp(ask.postId)
    } catch (error) {
      const refused = (error instanceof Error && error.message) || 'This computer could not pick it up.'
      await source.answer(ask, { refused }).catch((failure: unknown) => {
        warn(
          `The phone could not be told why Post ${ask.postId} was not picked up: ${describeFailure(failure)}`,
        )
      })
    }
  }

  return {
    refresh: loop.refresh,
    stop() {
      unfollowHome()
      loop.stop()
    },
  }
}
