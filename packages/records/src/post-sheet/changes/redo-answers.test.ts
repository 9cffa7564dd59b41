/*
 * Checks the answers and refusals of a Redo next to those of a fix, since both send a Post back
 * and share wording for it.
 */
import { expect, test } from 'vitest'
import { fixRefusalText, readFixRefused, readStartedFix } from './fix-answers.ts'
import { readStartedRedo, redoNoteText, redoRefusalText } from './redo-answers.ts'

const person = { id: 'u1', username: 'noa' }
/**
 * The fields that both answers have; the Redo test adds its own on top.
 */
const started = {
  id: 'p1',
  state: 'changes_requested',
  version: 2,
  startedAt: '2025-03-01T12:00:00Z',
  startedBy: person,
}

test('a started Redo makes the second Version or a later one, and says who makes it', () => {
  const redo = { ...started, redoId: 'r1', note: 'Brighter', ok: true, maker: null }
  // The result keeps the id and username of the maker and drops `photo`, so extra fields in an
  // answer do no harm.
  expect(readStartedRedo({ ...redo, maker: { ...person, photo: 'x' } }, 'p1')).toEqual({
    ok: true,
    value: { ...redo, maker: person },
  })
  // Both problems come back from one reading, in the order of the fields. The maker is undefined
  // here, which is a problem, whereas null would be accepted.
  expect(readStartedRedo({ ...redo, version: 1, maker: undefined }, 'p1')).toEqual({
    ok: false,
    problems: [
      'The answer does not say which Version is being made.',
      'The answer does not say who makes the new Version.',
    ],
  })
  // Version 1 is refused for a Redo but fine for a fix.
  expect(readStartedFix({ ...started, version: 1 }, 'p1').ok).toBe(true)
})

test("a refusal about a test Post speaks of its Format's test Post", () => {
  const body = { error: 'not_waiting', state: 'changes_requested', trial: true, format: 'story' }
  const refused = readFixRefused(body)
  expect(refused).toEqual({
    refusal: 'not_waiting',
    state: 'changes_requested',
    trial: true,
    format: 'story',
  })
  // One sentence for both, with 'story' shown as "test Story".
  const words = "This Post was already sent back. It comes back to the test Story once it's remade."
  expect(fixRefusalText('not_waiting', 'changes_requested', true, 'story')).toBe(words)
  expect(redoRefusalText('not_waiting', 'changes_requested', true, 'story')).toBe(words)
  expect(redoRefusalText('not_waiting', null)).toBe('This Post is not waiting for approval.')
})

test('a note that is too long is told its limit', () => {
  // Pins the thousands separator as well as the limit.
  expect(redoNoteText('too_long')).toBe('Keep the note to 1,000 characters.')
})
