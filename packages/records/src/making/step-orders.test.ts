import { expect, test } from 'vitest'
import { parseStepJournal } from './journal/step-journal.ts'
import { hasOpenOrder, orderedEntries } from './step-orders.ts'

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

test.each([
  [{ state: 'failed', ...ORDERS }, true],
  [{ state: 'failed', ordering: { tool: 'elevenlabs', price: 2 } }, true],
  [{ state: 'done', ...ORDERS }, false],
  [{ state: 'failed', jobs: [{ ...ORDERS.jobs[0], failed: true }] }, false],
])('whether a tool owes %j something that was paid for: %s', (entry, owes) => {
  const steps = parseStepJournal({ steps: { voice: { attempts: 1, ...entry } } })
  expect(steps.ok && hasOpenOrder(steps.value, 'elevenlabs')).toBe(owes)
  expect(steps.ok && hasOpenOrder(steps.value, 'heygen')).toBe(false)
})
