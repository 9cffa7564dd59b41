import { expect, test } from 'vitest'
import { buildTurnWait } from './build-turn.ts'
import { type BuildView, nextBuildView, startBuildView } from './build-wait.ts'

const FACTS = {
  pageId: 'a',
  pipelineId: 'b',
  name: 'Words',
  format: 'reel',
  computer: 'graphics_card',
  price: [],
} as const
const NOW = Date.parse('2025-03-01T12:00:00Z')

/** The events come a second apart. */
const after = (...events: readonly unknown[]) =>
  events.reduce(
    (view: BuildView, event, index) => nextBuildView(view, event, (index + 1) * 1000),
    startBuildView(FACTS, 0),
  )

test('a wait keeps its start, and goes back to what came before it', () => {
  const waits = [
    { kind: 'waiting', why: 'post_due' },
    { kind: 'waiting', why: 'plan_out', until: 'soon' },
  ]
  expect(after({ kind: 'try_started', n: 1 }, ...waits).doing).toEqual({ kind: 'waiting', why: 'plan_out' })
  expect(after({ kind: 'try_started', n: 1 }, ...waits, { kind: 'carrying_on' })).toMatchObject({
    doing: { kind: 'drafting', n: 1 },
    waitedMs: 2000,
  })
})

test("a draft waits for the product's site until that is back", () => {
  const draft = (siteAway: boolean) => ({ kind: 'drafting', n: 1, siteAway })
  expect(after(draft(true)).doing).toEqual({ kind: 'drafting', n: 1, siteAway: true })
  expect(after(draft(true), draft(false)).doing).toEqual({ kind: 'drafting', n: 1 })
})

test.each([
  null,
  { kind: 'carrying_on' },
  { kind: 'try_started', n: 0 },
  { kind: 'ended', outcome: { kind: 'won' } },
])('%j changes nothing', event => expect(after(event)).toEqual(after()))

test('a try is judged once, and nothing moves an ended view', () => {
  const judged = { kind: 'try_judged', n: 2, reel: 'address' }
  const ended = { kind: 'ended', outcome: { kind: 'nothing', why: 'No.', aiSteps: 0 } }
  expect(after(judged, judged, ended, { kind: 'try_started', n: 3 })).toMatchObject({
    n: 0,
    judged: [2],
    draft: { n: 2 },
  })
})

test.each([
  [{ status: 'allowed_warning', used: 0.89 }, false, undefined],
  [{ status: 'rejected', used: 0.2 }, false, '12:30'],
  [{ status: 'rejected', resetsAt: '2025-03-01T11:59:50Z' }, false, undefined],
  [{ status: 'allowed', used: 0.95, resetsAt: '2025-03-01T12:02:00Z' }, false, '12:03'],
  [{ status: 'allowed', used: 0.95 }, true, undefined],
  [{ status: 'allowed', used: 1 }, true, '12:30'],
])('the plan %j, with leave %s, holds a Build until %s', (plan, usesPlanUp, until) => {
  expect(buildTurnWait({ now: NOW, leftMs: 0, posts: [], plan, usesPlanUp })?.until?.slice(11, 16)).toBe(
    until,
  )
})
