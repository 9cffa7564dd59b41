import { expect, test } from 'vitest'
import {
  ALLOWED_CHANGES,
  canChangePostState,
  isAutonomy,
  POST_STATES,
  WAITING_STATES,
} from './post-states.ts'

const AUTONOMIES = ['approve_first', 'autopilot', 'manual']

test.each([
  ['creating', 'scheduled', ['autopilot', 'manual']],
  ['needs_approval', 'scheduled', ['approve_first', 'autopilot']],
  ['needs_approval', 'publishing', []],
  ['creating', 'expired', AUTONOMIES],
  ['changes_requested', 'expired', []],
  ['failed', 'published', AUTONOMIES],
  ['scheduled', 'needs_approval', ['approve_first', 'autopilot']],
  ['approved', 'scheduled', []],
])('a Post goes from %s to %s only under %j', (from, to, expected) => {
  expect(AUTONOMIES.filter(autonomy => canChangePostState(from, to, { autonomy }))).toEqual(expected)
})

test('no wait fails, no Post stays by moving, and the ends are ends', () => {
  for (const moves of Object.values(ALLOWED_CHANGES)) {
    for (const state of WAITING_STATES) expect(moves[state]).not.toContain('failed')
    for (const state of POST_STATES) expect(moves[state]).not.toContain(state)
    expect([...moves.published, ...moves.expired]).toEqual([])
  }
})

test('a move needs a known Autonomy', () => {
  expect(canChangePostState('needs_approval', 'scheduled')).toBe(false)
  expect(canChangePostState('needs_approval', 'scheduled', { autonomy: 'Approve first' })).toBe(false)
  expect(['', null, 'Autopilot', 'toString', 'autopilot'].map(isAutonomy)).toEqual([
    false,
    false,
    false,
    false,
    true,
  ])
})
