/*
 * Checks when going live or switching Autopilot on gets a card, and what a refusal says instead.
 * Most cards are passed through readPipelineLiveShown before they are examined, so the cases also
 * prove that a prepared card can be read back. Costs are built with the real costOk, and the same
 * receipts then test whether an earlier OK still holds.
 */
import { expect, test } from 'vitest'
import { costOk } from '../../costs/cost-ok.ts'
import type { PaidStep } from '../../costs/paid-steps.ts'
import type { PipelineEntry } from '../../pipelines/pipelines-list.ts'
import type { TrialPost } from '../../pipelines/trial-post.ts'
import { listOf } from '../fixtures/pipelines-list.ts'
import {
  pipelineLiveAgentAnswer,
  pipelineLiveRecordLine,
  prepareGoLive,
  prepareSwitchOn,
  readPipelineLiveShown,
  sameAutopilotOk,
} from './agent-pipeline-live.ts'

/**
 * A fixed instant at midday UTC, so that the end dates in the table fall on this day or the day
 * before.
 */
const NOW = Date.parse('2025-03-01T12:00:00Z')

const ASKED = { pipeline: 'p' }
const MADE = { state: 'needs_approval' } as const

// The number is how many Slots the card lists. Three is the usual count, an end date of today
// leaves room for one, and 0 stands for no card at all.
test.each<[string, number, Partial<PipelineEntry>, Pick<TrialPost, 'state'> | null]>([
  ['with its test Post made', 3, {}, MADE],
  ['while its test Post is being made', 0, {}, { state: 'creating' }],
  ['made from Clips, from a draft', 3, { state: 'draft', madeFrom: 'clips' }, null],
  ['on its last day', 1, { endsOn: '2025-03-01' }, MADE],
  ['after its last day', 0, { endsOn: '2025-02-28' }, MADE],
  ['without a Channel', 0, { channels: [] }, MADE],
])('a Pipeline %s goes live with %i Posts', (_, count, entry, trial) => {
  // A refusal spreads nothing into the object, so it does not read as a card and the count below
  // falls to 0.
  const prepared = prepareGoLive(ASKED, listOf({ state: 'trial', ...entry }), trial, NOW)
  const card = readPipelineLiveShown({ id: 'card', ...(prepared.ok && prepared.card) })
  expect(card?.action === 'go_live' ? card.slots.length : 0).toBe(count)
})

const paid = (tool: PaidStep['tool'], amount: number): PaidStep => ({
  tool,
  step: 'Voice',
  job: 'A voice',
  amount,
  kind: 'exact',
})
/**
 * The forty names come to 470 characters even without separators, more than the 300 that a card's
 * text may have. Receipts built with them check that long text is cut to a length that still reads
 * back.
 */
const MANY_STEPS = { free: Array.from({ length: 40 }, (_, place) => `Free step ${place}`) }
const receiptOf = (...steps: readonly PaidStep[]) => costOk(steps, {}, [], MANY_STEPS)

/**
 * Settings with Autopilot already on. ok holds the amount agreed for each tool, and elsewhere
 * marks that the Posts are made on another Computer.
 */
function settingsOf(maker: string, ok: object, where: { readonly elsewhere?: true } = {}) {
  const autopilotOn = { maker: { id: maker, username: maker }, since: '2025-01-01T00:00:00Z', ok, ...where }
  return { autonomy: 'autopilot', autopilot: { good: 3 }, autopilotOn } as const
}

test('Autopilot is asked about with all that a Post costs', () => {
  const settings = { autonomy: 'approve_first', autopilot: { good: 3 } } as const
  const receipt = receiptOf(paid('higgsfield', 12.5), paid('heygen', 3))
  const prepared = prepareSwitchOn(ASKED, listOf({}), settings, receipt, 'dana')
  const card = readPipelineLiveShown({ id: 'card', ...(prepared.ok && prepared.card) })
  if (card?.action !== 'switch_autopilot_on') throw new Error('The card does not read back.')
  expect(pipelineLiveRecordLine(card, 'Bakery')).toContain(
    'up to 12.5 Higgsfield credits and 3 HeyGen dollars a Post',
  )
  expect(sameAutopilotOk(card, receipt)).toBe(true)
  // A cent more at one tool is a new cost, and in the next line so is a tool that has dropped out,
  // though the Member would pay less.
  expect(sameAutopilotOk(card, receiptOf(paid('higgsfield', 12.5), paid('heygen', 3.01)))).toBe(false)
  expect(sameAutopilotOk(card, receiptOf(paid('higgsfield', 12.5)))).toBe(false)
  expect(pipelineLiveAgentAnswer(card, { outcome: 'left' })).toContain('chose Not now')
})

// The last case has no agreed amounts, so its cost would count as risen; it still gets the other
// Computer's sentence because that is checked first.
test.each([
  ['another Member', settingsOf('omer', {}), "@omer makes this Pipeline's Posts"],
  ['its Maker at the same cost', settingsOf('dana', { heygen: 3 }), 'is on for ⟦Cats⟧ already'],
  ["its Maker's other Computer", settingsOf('dana', {}, { elsewhere: true }), 'on your other Computer'],
])('there is no card while Autopilot is on for %s', (_, settings, why) => {
  const prepared = prepareSwitchOn(ASKED, listOf({}), settings, receiptOf(paid('heygen', 3)), 'dana')
  expect(prepared).toMatchObject({ ok: false, agent: expect.stringContaining(why) })
})

// An agreed 80 at one tool does not cover another. HeyGen has no agreed amount, so it counts from
// 0 and its 3 is a rise.
test('the Maker says OK to a tool that is paid for the first time', () => {
  const settings = settingsOf('dana', { higgsfield: 80 })
  const prepared = prepareSwitchOn(ASKED, listOf({}), settings, receiptOf(paid('heygen', 3)), 'dana')
  expect(prepared).toMatchObject({ ok: true, card: { again: true } })
})

// The Maker has agreed to 3 and the cost is still 3, yet a cap of 2 brings up a card again.
test('a card says which Credit cap a Post needs more than, also to a Maker who knows the cost', () => {
  const at = (heygen: number) =>
    costOk([paid('heygen', 3)], {}, [], { creditCaps: { higgsfield: 80, heygen } })
  const prepared = prepareSwitchOn(ASKED, listOf({}), settingsOf('dana', { heygen: 3 }), at(2), 'dana')
  const card = readPipelineLiveShown({ id: 'card', ...(prepared.ok && prepared.card) })
  if (card?.action !== 'switch_autopilot_on') throw new Error('The card does not read back.')
  expect(card.receipt.overCaps).toEqual([expect.stringMatching(/needs \$3 at HeyGen, and the cap is \$2\./)])
  // The totals are equal in all three. A cap of 1 changes the sentence and a cap of 3 removes it,
  // and either makes the earlier OK stale.
  expect([at(2), at(1), at(3)].map(now => sameAutopilotOk(card, now))).toEqual([true, false, false])
})

// With a balance of 1 against a need of 3 the receipt cannot be agreed to, so its shortfall
// becomes the answer.
test('a balance that is too low is told in place of a card', () => {
  const settings = { autonomy: 'approve_first', autopilot: { good: 3 } } as const
  const receipt = costOk([paid('heygen', 3)], { heygen: 1 })
  expect(prepareSwitchOn(ASKED, listOf({}), settings, receipt, 'dana')).toMatchObject({
    agent: expect.stringMatching(/^HeyGen balance is too low\. This Post needs/),
  })
})
