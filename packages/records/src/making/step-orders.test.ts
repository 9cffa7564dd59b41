import { expect, test } from 'vitest'
import { orderedEntries } from './step-orders.ts'

const ORDERS = { jobs: [{ tool: 'elevenlabs', ids: { id: 'a' }, credits: 2 }] }

test.each([
  ['the next step', ['script', 'voice'], 1, { voice: { state: 'failed', attempts: 1, ...ORDERS } }],
  ['a step whose earlier one is made anew', ['script', 'voice'], 0, {}],
  ['a step that the Recipe moved since', ['script', 'plates', 'voice'], 2, {}],
])('what was ordered for %s', (_, ids, finished, expected) => {
  const facts = { state: 'failed', attempts: 1, creditsUsed: 2, error: null, text: null } as const
  const saved = { ...facts, assets: [], files: [], savedAt: '', step: 'voice', position: 1, orders: ORDERS }
  const steps = ids.map(id => ({ id }))
  expect(orderedEntries(steps, finished, [saved])).toEqual(expected)
})
