/*
 * Pins the rules for spending on paid tools: when a single call may go on, what counts as spent,
 * and how much one making may spend in all. Sums are chosen so that plain floating-point addition
 * would miss them, which makes the rounding part of what is tested.
 */
import { expect, test } from 'vitest'
import {
  approvedForMaking,
  costNeedLine,
  creditCapReached,
  judgeSpend,
  type PaidCall,
  spentOnTool,
  stepsToConnectFirst,
} from './cost-approval.ts'

const GO = { kind: 'go' }

// Reaching a limit exactly is allowed: 78.5 + 1.5 meets the cap of 80, and 0.1 + 0.2 must count as
// 0.3. The cap is judged before the approved total, so 78 + 2.5 stops at 80 even with 500
// approved. ElevenLabs has no Credit cap, so its cap of 1 is ignored; 9 + 3 passes the approved
// 10, and the whole price of 3 is asked for, not the 2 above it, giving 13.
test.each<[string, PaidCall, object]>([
  ['up to the Credit cap', { tool: 'higgsfield', price: 1.5, spent: 78.5, creditCap: 80, approved: 80 }, GO],
  ['up to the approved total', { tool: 'higgsfield', price: 0.2, spent: 0.1, approved: 0.3 }, GO],
  [
    'past an open Credit cap',
    { tool: 'heygen', price: 99, spent: 9, creditCap: Infinity, approved: 200 },
    GO,
  ],
  [
    'past the Credit cap, whatever is approved',
    { tool: 'higgsfield', price: 2.5, spent: 78, creditCap: 80, approved: 500, call: 'plate' },
    {
      kind: 'cap_reached',
      reason: 'Higgsfield credit cap reached (78 of 80): the next plate costs 2.5, which would pass it.',
    },
  ],
  [
    'past the approved total, for its whole price',
    { tool: 'elevenlabs', price: 3, spent: 9, approved: 10, creditCap: 1 },
    { kind: 'needs_approval', extra: 3, newTotal: 13 },
  ],
  ['that costs nothing, also when too much is spent', { tool: 'elevenlabs', price: 0, spent: 9 }, GO],
])('a paid call %s is judged', (_, call, judgement) => {
  expect(judgeSpend(call)).toEqual(judgement)
})

test('the Credit cap and the part of it that is for fixes are named apart', () => {
  // The cap of 12 includes the 2 for fixes, so the sentence shows 12 - 2 = 10 beside them.
  expect(creditCapReached({ tool: 'heygen', spent: 11, cap: 12, price: 2, fixes: 2 })).toBe(
    'HeyGen credit cap reached ($11 of $10 and $2 for fixes): the next call costs $2, which would pass it.',
  )
})

test('lost jobs and work that was thrown away count as spent', () => {
  const job = { tool: 'heygen', ids: { id: 'a' }, credits: 0.1 }
  const journal = {
    steps: {
      a: { state: 'failed', attempts: 1, jobs: [job, { ...job, lost: true }] },
      b: { state: 'done', attempts: 1, jobs: [{ ...job, tool: 'elevenlabs' }] },
    },
    spentBefore: { heygen: 0.1 },
  } as const
  // Two HeyGen jobs and the earlier 0.1 make 0.3; the ElevenLabs job is left out. `toBe` needs the
  // exact number, which an unrounded sum would not give.
  expect(spentOnTool(journal, 'heygen')).toBe(0.3)
})

test('a making may spend what its receipt and the later OKs say, but for tools that are not connected', () => {
  const paid = [
    { tool: 'higgsfield', amount: 0.1, kind: 'exact' },
    { tool: 'higgsfield', amount: 0.2, kind: 'exact' },
    { tool: 'heygen', amount: 5, kind: 'exact' },
  ] as const
  expect(approvedForMaking({ paid, notConnected: ['heygen'], extras: { higgsfield: 1 } })).toEqual({
    higgsfield: 1.3,
  })
})

test('a Credit cap that was lowered since the OK takes it back, and one that was seen with it does not', () => {
  const paid = [{ tool: 'higgsfield', amount: 45, kind: 'up_to' }] as const
  const withCap = (cap: number) =>
    approvedForMaking({
      paid,
      agreed: { higgsfield: 45, overCaps: { higgsfield: 20 } },
      creditCaps: { higgsfield: cap, heygen: 5 },
    })
  // With 45 agreed over a cap of 20, caps of 45 and 20 leave the OK standing. At 19 the cap is
  // below the one that was seen, so the tool drops out altogether.
  expect([45, 20, 19].map(withCap)).toEqual([{ higgsfield: 45 }, { higgsfield: 45 }, {}])
})

test('work that a person asks for again may buy another voice at its price, whatever those before it cost', () => {
  const paid = [{ tool: 'elevenlabs', amount: 1100, kind: 'about' }] as const
  const personsWork = { spentBefore: { elevenlabs: 5000, higgsfield: 9 } }
  const asked = { paid, personsWork, agreed: { elevenlabs: 220 } }
  // The receipt's 1100 comes on top of the 5000 already spent, and the agreed 220 does not hold it
  // down. Without a receipt line for ElevenLabs, earlier spending alone approves nothing.
  expect(approvedForMaking(asked)).toEqual({ elevenlabs: 6100 })
  expect(approvedForMaking({ ...asked, extras: { elevenlabs: 2 } })).toEqual({ elevenlabs: 6102 })
  expect(approvedForMaking({ paid: [], personsWork })).toEqual({})
})

test('the steps to connect first are those still to run whose paid tool is missing', () => {
  const steps = ['a', 'b'].map(id => ({ id, name: id.toUpperCase(), kind: 'tool', tool: 'heygen' }))
  const others = [
    { id: 'c', name: 'C', kind: 'tool', tool: 'canva' },
    { id: 'd', name: 'D', kind: 'ai' },
  ]
  // Step a is finished, c uses a tool that is not in the missing list and d is no tool step, which
  // leaves b.
  expect(stepsToConnectFirst([...steps, ...others], ['heygen'], ['a'])).toEqual([
    { tool: 'heygen', step: { id: 'b', name: 'B' } },
  ])
  expect(costNeedLine({ tool: 'higgsfield', what: '3 more plates', extra: 4.5 })).toBe(
    '3 more plates · 4.5 credits',
  )
})
