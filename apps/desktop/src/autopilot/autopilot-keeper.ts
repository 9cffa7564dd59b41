/*
 * Reads again and again which Posts may be made without asking, and compares today's cost with the
 * one agreed to. Each Pipeline is either picked up or, when its cost has risen or a cap is newly
 * exceeded, put among the asks; without a price it is left alone. After the rows, a read publishes
 * the asks, tells the online service who waits and sets the making going. A sign-out is checked
 * for after the waits in between, so that a read begun for one person does not act after they have
 * left.
 */
import { type Language, spokenIn } from '@vellora/records/core/words.ts'
import type { CostRiseRequest, PickUpsRow } from '@vellora/records/making/autopilot.ts'
import {
  type CostNow,
  costRaised,
  costRaisedText,
  costToCompare,
  newlyOverCap,
  overCapText,
} from '@vellora/records/making/autopilot-cost.ts'
import type { PickedUp } from '@vellora/records/making/pick-up.ts'
import type { Remove } from '../base/listeners.ts'
import { createObservable } from '../base/observable.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { CostOkSource } from '../cost-ok/cost-ok-source.ts'
import type { HomeKeeper } from '../home/home-keeper.ts'
import { createReadLoop, type ReadLoopDeps } from '../keepers/read-loop.ts'
import type { KeepPickUpOk, PickUpsUnderWay } from '../making/sources/pick-up-source.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { AutopilotSource } from './autopilot-source.ts'

const DEFAULT_POLL_MS = 5 * 60_000
const DEFAULT_RETRY_MS = 30_000

export type AutopilotKeeper = {
  readonly refresh: () => Promise<void>
  /** The Pipelines that wait for the Maker's OK to a higher cost. */
  readonly asks: () => readonly CostRiseRequest[]
  readonly onAsksChange: (listener: (asks: readonly CostRiseRequest[]) => void) => Remove
  readonly stop: () => void
}

export type AutopilotKeeperDeps = Pick<ReadLoopDeps, 'session'> & {
  readonly home: Pick<HomeKeeper, 'onPageChanged'>
  readonly source: Pick<AutopilotSource, 'pickUps' | 'tellWaiting'>
  readonly costPerPost: CostOkSource['costPerPost']
  /**
   * Without `by` the Post is picked up for Autopilot itself, with it for the evening OK.
   */
  readonly pickUp: (pageId: string, postId: string, by?: 'evening') => Promise<PickedUp>
  readonly underWay: Pick<PickUpsUnderWay, 'begin'>
  readonly keepOk: KeepPickUpOk
  /** Called once after a read that picked anything up. */
  readonly onPickedUp: () => Promise<void>
  readonly language?: Language
  readonly logger?: WarningLog
  readonly pollEveryMs?: number
  readonly retryAfterMs?: number
}

/** Picks up the Posts of Autopilot and of the evening OK, as long as a Post costs no more than was agreed. */
export function createAutopilotKeeper(deps: AutopilotKeeperDeps): AutopilotKeeper {
  const { session, home, source, underWay, language = 'en' } = deps
  const { pollEveryMs = DEFAULT_POLL_MS, retryAfterMs = DEFAULT_RETRY_MS } = deps
  const { warn } = createWarnings(deps.logger)
  const asks = createObservable<readonly CostRiseRequest[]>([])
  /** The troubles that are in the log already. */
  const logged = new Set<string>()

  const loop = createReadLoop({
    session,
    read,
    retryAfterMs,
    failed: error => warnOnce('read', `Could not read what Autopilot has to make: ${describeFailure(error)}`),
    release: () => logged.clear(),
    signedOut: () => asks.change([]),
  })
  const unfollowHome = home.onPageChanged(({ change }) => {
    if (change === 'posts' || change === 'pipelines') void loop.refresh()
  })

  // Returns the milliseconds until the next read, or `undefined` after a sign-out. A rejection
  // goes to `failed` above, and the loop tries again after `retryAfterMs`.
  async function read(hasSignedOut: () => boolean): Promise<number | undefined> {
    const { pipelines, skipped, readAgainAt } = await source.pickUps()
    if (hasSignedOut()) return undefined
    if (skipped > 0) {
      // The count is part of the key, so going from 1 to 2 left out is logged, while staying at 1
      // is not.
      warnOnce(
        `skipped ${skipped}`,
        `${skipped} of the Autopilot Pipelines this computer makes were left out: this version of Vellora cannot read them. Update Vellora.`,
      )
    }
    const raised: CostRiseRequest[] = []
    const unpriced: string[] = []
    let pickedUp = 0
    for (const row of pipelines) {
      const now = await costNow(row)
      if (hasSignedOut()) return undefined
      // Without a price there is nothing to compare, so the row is neither picked up nor asked
      // about. `tellWaiting` needs to know which rows these were.
      if (!now) {
        unpriced.push(row.pipelineId)
        continue
      }
      const ask = spokenIn(language, () => askFor(row, now))
      // An ask holds back the whole Pipeline: none of its Posts is picked up in this read.
      if (ask) raised.push(ask)
      else pickedUp += await pickUpRow(row, hasSignedOut)
    }
    // A sign-out during the last pick-up has already emptied the asks, and publishing now would
    // bring them back.
    if (hasSignedOut()) return undefined
    // Replaces the whole list, so an ask goes away when its row is gone or its cost is covered
    // again.
    asks.change(raised)
    await tellWaiting(pipelines, raised, unpriced)
    // Not awaited, so making the Posts does not hold up the next read.
    if (pickedUp > 0) deps.onPickedUp().catch(ignore)
    logged.delete('read')
    // A missing time parses to NaN, which fails both comparisons and gives the usual wait. With a
    // poll of 300,000 ms, a time 120,000 ms ahead is used, while one 600,000 ms ahead or in the
    // past gives 300,000.
    const untilAsked = Date.parse(readAgainAt ?? '') - Date.now()
    return untilAsked > 0 && untilAsked < pollEveryMs ? untilAsked : pollEveryMs
  }

  /** The online service tells people what Autopilot waits for. Of a Pipeline without a price it keeps what it knows. */
  async function tellWaiting(
    rows: readonly PickUpsRow[],
    raised: readonly CostRiseRequest[],
    unpriced: readonly string[],
  ) {
    const ofAutopilot = rows.filter(({ by }) => !by)
    const waiting = ofAutopilot.filter(({ pipelineId, waits }) =>
      unpriced.includes(pipelineId) ? waits : raised.some(ask => ask.pipelineId === pipelineId),
    )
    // Silent when every row already carries the right `waits`. A row that is raised without
    // `waits`, or has `waits` and is now covered, causes a call.
    if (ofAutopilot.every(row => waiting.includes(row) === (row.waits ?? false))) return
    // Sends the full list, not the difference, so an empty one means that nothing waits. After a
    // failed call, the next read tells again as long as the rows still carry the old `waits`.
    await source.tellWaiting(waiting.map(({ pipelineId }) => pipelineId)).catch(ignore)
  }

  async function costNow({ pageId, pipelineId }: PickUpsRow): Promise<CostNow | undefined> {
    try {
      const cost = await deps.costPerPost(pageId, pipelineId)
      // Forgets the trouble once it is over, so that a new failure is logged again.
      logged.delete(`cost ${pipelineId}`)
      return cost
    } catch (error) {
      warnOnce(
        `cost ${pipelineId}`,
        `Autopilot did not pick up for Pipeline ${pipelineId} because Vellora could not work out what a Post costs: ${describeFailure(error)}`,
      )
      return undefined
    }
  }

  /** Returns how many Posts were picked up. */
  async function pickUpRow({ pageId, pipelineId, postIds, by, ok }: PickUpsRow, hasSignedOut: () => boolean) {
    let count = 0
    for (const postId of postIds) {
      // A sign-out takes effect between two Posts, never in the middle of one.
      if (hasSignedOut()) break
      // Begins before the pick-up and ends in `finally`, so the Post counts as under way until its
      // OK has been kept, and the mark is also lifted after a failure.
      const end = underWay.begin({ postId })
      try {
        const { id, pickedUpAt } = await deps.pickUp(pageId, postId, by)
        // A failure to keep the OK is passed over: the Post has been picked up by then and still
        // counts.
        await deps.keepOk(id, pickedUpAt, { autopilotOf: pipelineId }, ok).catch(ignore)
        logged.delete(`post ${postId}`)
        count++
      } catch (error) {
        warnOnce(`post ${postId}`, `Autopilot could not pick Post ${postId} up: ${describeFailure(error)}`)
      } finally {
        end()
      }
    }
    return count
  }

  // `trouble` is the key and `line` the text. A trouble whose wording changes is not logged again
  // until its key has been removed.
  function warnOnce(trouble: string, line: string) {
    if (!logged.has(trouble)) warn(line)
    logged.add(trouble)
  }

  return {
    refresh: loop.refresh,
    asks: asks.state,
    onAsksChange: asks.onChange,
    stop() {
      unfollowHome()
      loop.stop()
    },
  }
}

/**
 * Returns `undefined` when the OK still covers the cost. A rise takes precedence over a cap in
 * both text and tools: an OK for 10 at a cost of 40 names the rise, while an OK for 40 at a cost
 * of 40 with an unseen cap of 30 names the cap.
 */
function askFor({ pageId, pipelineId, ok, by }: PickUpsRow, cost: CostNow): CostRiseRequest | undefined {
  // What is compared depends on the OK: one given with fixes is held against the cost including
  // fixes, another against making alone.
  const now = costToCompare(ok, cost)
  const over = newlyOverCap(ok, cost)
  const text = costRaisedText(ok, now, by) ?? overCapText(over, by)
  if (text === null) return undefined
  const raised = costRaised(ok, now)
  const tools = raised.length > 0 ? raised : over.map(({ tool }) => tool)
  return { pageId, pipelineId, ...(by && { by }), tools, ok, now, text }
}

function ignore(): void {}
