import { costWaitOf, readCostWait } from '@vellora/records/making/paid/cost-wait.ts'
import { expect, test } from 'vitest'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { CostApprovalNeeded, CreditCapReached } from '../step-failures.ts'
import { type StepCostDeps, stepCost } from './step-cost.ts'

const NARRATION = { tool: 'elevenlabs', price: 120, what: 'the narration', call: 'narration' }
const PLATE = { tool: 'higgsfield', price: 1.5, what: 'the plate', call: 'plate' }

function costWith({ spentNow = 0, ...parts }: Partial<StepCostDeps> & { spentNow?: number }) {
  return stepCost({
    stepName: 'Voice',
    approved: { elevenlabs: 100, higgsfield: 200 },
    creditCaps: { higgsfield: 80 },
    spent: () => spentNow,
    remade: false,
    stops: {
      capReached: reason => new CreditCapReached(reason),
      approvalNeeded: need => new CostApprovalNeeded(need),
    },
    ...parts,
  })
}

function thrownBy(work: () => void): unknown {
  try {
    work()
  } catch (error) {
    return error
  }
  return undefined
}

test.each([
  ['up to the agreed total', NARRATION, { approved: { elevenlabs: 120 } }],
  ['up to the cap', PLATE, { spentNow: 78.5 }],
  [
    'without an end when the Maker set none',
    NARRATION,
    { approved: { elevenlabs: Infinity }, spentNow: 1e6 },
  ],
  ['at a tool that has no total', { ...PLATE, tool: 'fal' }, { approved: {} }],
])('a price goes on %s', (_, asked, parts) => {
  expect(thrownBy(() => costWith(parts).hold(asked))).toBeUndefined()
})

test('a price over the agreed total asks for an OK that the online service takes', () => {
  const thrown = thrownBy(() => costWith({}).hold(NARRATION))
  expect(thrown).toBeInstanceOf(CostApprovalNeeded)
  expect(thrown).toMatchObject({
    message: 'Waiting for cost approval: the narration · 120 credits.',
    need: {
      step: 'Voice',
      why: "The narration would cost 120 credits, and 0 of the 100 credits you OK'd are spent already.",
      extra: 120,
      newTotal: 220,
    },
  })
  const long = costWith({ stepName: 'V'.repeat(300), remade: true })
  const asked = thrownBy(() => long.hold({ ...NARRATION, what: 'x'.repeat(900) }))
  expect(asked instanceof CostApprovalNeeded && readCostWait(costWaitOf(asked.need, null)).ok).toBe(true)
})

test('a price too high for any OK stops the step and is named', () => {
  const thrown = thrownBy(() => costWith({}).hold({ ...NARRATION, price: 1e12 }))
  expect(thrown).toBeInstanceOf(PermanentStepFailure)
  expect(thrown).toMatchObject({
    message:
      'ElevenLabs asks 1,000,000,000,000 credits for the narration, which cannot be right, so Vellora ordered nothing.',
  })
})

test('the cap stops a price whatever was agreed, and tells the fixes apart', () => {
  const cost = costWith({
    spentNow: 95,
    creditCaps: { higgsfield: 96 },
    fixes: { higgsfield: 16 },
    approved: {},
  })
  expect(thrownBy(() => cost.hold(PLATE))).toMatchObject({
    reason:
      'Higgsfield credit cap reached (95 of 80 and 16 for fixes): the next plate costs 1.5, which would pass it.',
  })
})

test('an OK to an extra says that the Post is made again, and only cost tools have one', () => {
  const cost = costWith({ remade: true, approved: { heygen: 10 }, spentNow: 9.5 })
  const asked = { tool: 'heygen', what: 'the presenter', extra: 4.83 }
  expect(cost.approvalFor(asked)).toMatchObject({
    need: {
      why: "The presenter would cost $4.83, and $9.50 of the $10 you OK'd are spent already. It is being made again, and what it spent before still counts.",
    },
  })
  expect(cost.approvalFor({ ...asked, tool: 'fal' }).message).toBe(
    'Vellora cannot ask for an OK to pay fal: cost approval has no total for it.',
  )
})
