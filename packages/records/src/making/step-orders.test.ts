/*
 * Runs small step entries through the journal's parser and checks which of them leave a tool owing
 * paid work.
 */
import { expect, test } from 'vitest'
import { parseStepJournal } from './journal/step-journal.ts'
import { hasOpenOrder } from './step-orders.ts'

const ORDERS = { jobs: [{ tool: 'elevenlabs', ids: { id: 'a' }, credits: 2 }] }

test.each([
  [{ state: 'failed', ...ORDERS }, true],
  [{ state: 'failed', ordering: { tool: 'elevenlabs', price: 2 } }, true],
  [{ state: 'done', ...ORDERS }, false],
  [{ state: 'failed', jobs: [{ ...ORDERS.jobs[0], failed: true }] }, false],
])('whether a tool owes %j something that was paid for: %s', (entry, owes) => {
  const steps = parseStepJournal({ steps: { voice: { attempts: 1, ...entry } } })
  expect(steps.ok && hasOpenOrder(steps.value, 'elevenlabs')).toBe(owes)
  // No row orders from this tool, so an order may count only for the tool it names.
  expect(steps.ok && hasOpenOrder(steps.value, 'heygen')).toBe(false)
})
