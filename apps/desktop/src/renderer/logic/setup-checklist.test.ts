/*
 * Checks which steps remain on a Manager's list and how the count reads for somebody who joined.
 * `READY` has every step done, so a row names just the facts that undo one.
 */
import type { FirstRun } from '@vellora/records/people/first-run.ts'
import { expect, test } from 'vitest'
import { setupChecklist } from './setup-checklist.ts'

/**
 * `channels` is skipped throughout, but the mark shows only in the row without a connected
 * Channel, as a done step is not called skipped.
 */
const RUN: FirstRun = { step: 'done', route: 'own', skipped: ['channels'] }
const PAGE = { name: 'Bakery', access: 'manager' } as const
const READY = {
  kind: 'manager',
  emailConfirmed: true,
  aiConnected: true,
  channelsConnected: 1,
  pipelines: 1,
  pipelinesStarted: 1,
  teammates: 1,
} as const

test.each([
  [{}, []],
  [{ pipelinesStarted: 0 }, ['Finish your first Pipeline']],
  [{ pipelines: 0, pipelinesStarted: 0 }, ['Build your first Pipeline']],
  [{ emailConfirmed: false, channelsConnected: 0 }, ['Confirm your email', 'Connect Channels (skipped)']],
])("with %j a Manager's list leaves %j", (facts, left) => {
  const list = setupChecklist(RUN, PAGE, { ...READY, ...facts })
  expect(
    list?.items.filter(item => !item.done).map(item => item.title + (item.skipped ? ' (skipped)' : '')),
  ).toEqual(left)
  expect(list?.complete).toBe(left.length === 0)
})

test('who joined gets the short list, and a Viewer none', () => {
  const facts = {
    kind: 'member',
    emailConfirmed: false,
    aiConnected: true,
    tools: {},
    toolsUsed: ['elevenlabs'],
  } as const
  const joined: FirstRun = { ...RUN, route: 'joined' }
  // The Invitation, the AI Account and the tools step are done, the email is not. Without tools in
  // use that step goes away, leaving 2 of 3.
  expect(setupChecklist(joined, { ...PAGE, access: 'editor' }, facts)?.summary).toBe(
    'You joined as an Editor. 3 of 4 done.',
  )
  expect(setupChecklist(joined, { ...PAGE, access: 'editor' }, { ...facts, toolsUsed: [] })?.summary).toBe(
    'You joined as an Editor. 2 of 3 done.',
  )
  expect(setupChecklist(joined, { ...PAGE, access: 'viewer' }, facts)).toBeUndefined()
})
