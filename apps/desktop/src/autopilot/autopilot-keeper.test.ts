/*
 * Drives the keeper with faked cost, pick-up and online service, and records what it does as short
 * lines in `events`, so that order can be checked as well as content. Warnings go to `log`. Prices
 * hang on the Pipeline's id: `unpriced` fails, `capped` goes over its cap, and any other id costs
 * the same.
 */
import type { AutopilotPickUps, PickUpsRow } from '@vellora/records/making/autopilot.ts'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { testSession } from '../session/fixtures/test-session.ts'
import { createAutopilotKeeper } from './autopilot-keeper.ts'

// The fake clock also drives `Date.now`, so minutes between reads pass at once and can be measured
// exactly.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const ROW: PickUpsRow = { pageId: 'p', pipelineId: 'l', ok: { higgsfield: 40 }, postIds: ['one', 'two'] }

/** A Post costs 40 to make, and 50 with its fixes. */
async function keeperOver(answer: () => Partial<AutopilotPickUps>) {
  const session = testSession()
  const events: string[] = []
  const log: string[] = []
  const keeper = createAutopilotKeeper({
    session,
    home: { onPageChanged: () => () => {} },
    source: {
      // `answer` runs inside the async function, so when it throws, the read rejects as it would
      // for a failed request.
      pickUps: async () => ({ pipelines: [], skipped: 0, ...answer() }),
      tellWaiting: async ids => void events.push(`waiting ${ids}`),
    },
    async costPerPost(_, pipelineId) {
      if (pipelineId === 'unpriced') throw new Error('No Recipe.')
      const over = { tool: 'higgsfield', need: 40, kind: 'up_to', cap: 30 } as const
      const overCaps = pipelineId === 'capped' ? [over] : []
      // The tiny excess over 40 must not count as a rise: rows with an OK for 40 are still picked
      // up.
      return { making: { higgsfield: 40.0000001 }, all: { higgsfield: 50, withFixes: true }, overCaps }
    },
    async pickUp(_, id, by) {
      if (id === 'taken') throw new Error('Taken.')
      events.push(`pick ${id} ${by ?? ''}`.trim())
      return { id, state: 'creating', pickedUpAt: '' }
    },
    underWay: { begin: () => () => void events.push('end') },
    keepOk: async id => void events.push(`keep ${id}`),
    onPickedUp: async () => void events.push('make'),
    logger: { warn: line => log.push(line) },
  })
  keeper.onAsksChange(asks => events.push(`asks ${asks.length}`))
  onTestFinished(keeper.stop)
  // Lets the first read, which needs no call to `refresh`, run to its end.
  await vi.advanceTimersByTimeAsync(0)
  return { keeper, session, events, log }
}

test('a Post stays under way until its OK is kept, and trouble with one leaves the others alone', async () => {
  const pipelines: PickUpsRow[] = [
    { ...ROW, pipelineId: 'unpriced' },
    { ...ROW, postIds: ['taken', 'two'], by: 'evening' },
  ]
  const { keeper, events, log } = await keeperOver(() => ({ pipelines, skipped: 1 }))
  // The first `end` belongs to `taken`, whose pick-up failed. `two` then goes through in full, and
  // making starts once after all rows.
  expect(events).toEqual(['end', 'pick two evening', 'keep two', 'end', 'make'])
  await keeper.refresh()
  // One line each for the skipped Pipeline, the missing price and the taken Post. The second read
  // meets the same troubles and adds none.
  expect(log).toHaveLength(3)
})

test('a higher cost picks nothing up, asks once, and the ask goes with the sign-out', async () => {
  // This OK includes fixes, so it is compared with 50 and not with 40.
  const ok = { higgsfield: 40, withFixes: true } as const
  const { keeper, session, events } = await keeperOver(() => ({ pipelines: [{ ...ROW, ok }] }))
  await keeper.refresh()
  expect(keeper.asks()).toMatchObject([
    { tools: ['higgsfield'], text: expect.stringContaining('is now 50 credits') },
  ])
  session.signOut()
  // Two reads found the same rise, but listeners heard of it once.
  expect(events.filter(event => event.startsWith('asks'))).toEqual(['asks 1', 'asks 0'])
})

test('the online service hears once which Pipelines on Autopilot wait for an OK, and when one no longer does', async () => {
  const dear = { ...ROW, ok: { higgsfield: 10 } }
  const known = new Set<string>()
  // `dear` agreed to 10 and costs 40, so it waits. `night` is left out because it belongs to the
  // evening OK, and `unpriced` stays in because the service already had it waiting.
  let pipelines: PickUpsRow[] = [
    { ...dear, pipelineId: 'dear' },
    { ...dear, pipelineId: 'night', by: 'evening' },
    { ...dear, pipelineId: 'unpriced', waits: true },
  ]
  const rows = () =>
    pipelines.map(row => ({ ...row, ...(known.has(row.pipelineId) && { waits: true as const }) }))
  const { keeper, events } = await keeperOver(() => ({ pipelines: rows() }))
  // From here the service reports `dear` as waiting, so the second read has nothing new to tell.
  known.add('dear')
  await keeper.refresh()
  // The OK now covers the cost, so the third read sends an empty list, which takes `dear` off.
  pipelines = [{ ...ROW, pipelineId: 'dear', postIds: [] }]
  await keeper.refresh()
  expect(events.filter(event => event.startsWith('waiting'))).toEqual(['waiting dear,unpriced', 'waiting '])
})

test('a Post above its Credit cap is picked up only with an OK that was given in sight of it', async () => {
  // The cap is 30 today. Only the OK that saw a cap of 30 covers it; one that saw 40, or none,
  // leads to an ask.
  const pipelines: PickUpsRow[] = [undefined, 40, 30].map(seen => ({
    ...ROW,
    pipelineId: 'capped',
    postIds: [`seen ${seen}`],
    ok: { higgsfield: 40, ...(seen && { overCaps: { higgsfield: seen } }) },
  }))
  const { keeper, events } = await keeperOver(() => ({ pipelines }))
  expect(events).toContain('pick seen 30')
  expect(events.filter(event => event.startsWith('pick'))).toHaveLength(1)
  const text = expect.stringContaining('Higgsfield needs up to 40 credits, and the cap is 30.')
  expect(keeper.asks()).toMatchObject([
    { tools: ['higgsfield'], text },
    { tools: ['higgsfield'], text },
  ])
})

// A time already past or further off than the usual five minutes falls back to five minutes. A
// failed read is tried again after 30 seconds.
test.each([
  [120_000, 120_000],
  [-1, 300_000],
  [600_000, 300_000],
  ['fails', 30_000],
] as const)('asked to read again in %s ms, it reads after %i', async (ahead, waitMs) => {
  const reads: number[] = []
  const { log } = await keeperOver(() => {
    reads.push(Date.now())
    if (ahead === 'fails') throw new Error('Away.')
    return { readAgainAt: new Date(Date.now() + ahead).toISOString() }
  })
  await vi.advanceTimersByTimeAsync(waitMs)
  // Exactly two reads, one `waitMs` ago and one just now, so an extra read in between would fail
  // this too.
  expect([reads.map(at => Date.now() - at), log.length]).toEqual([[waitMs, 0], ahead === 'fails' ? 1 : 0])
})
