import { expect, test } from 'vitest'
import {
  type AgentChangeRecord,
  agentCardsChangedNote,
  agentChangesTodayAnswer,
  changeLine,
  changeLiveOf,
  readAgentChangeRecords,
  withAgentChange,
} from './agent-change-record.ts'

const DAY = 86_400_000
const NOW = Date.parse('2026-03-09T12:00:00Z')
const FRAME = { kind: 'change', pageId: 'page' }
const step = (assetId: string) => ({ assetId, from: 'f1', to: 'f2' })
const MOVE = {
  id: 'm1',
  at: '2026-03-09T10:15:00.000Z',
  pageName: 'Noa cooks',
  card: {
    ...FRAME,
    id: 'm1',
    action: 'move_asset',
    count: 5,
    noun: 'files',
    to: { id: 'f2', name: 'Soups' },
    outcome: 'failed',
  },
  phase: 'failed',
  moved: 2,
  putBack: { action: 'move_asset', pageId: 'page', steps: [step('a1'), step('a2')] },
  stopped: { reason: 'No room.', at: 'leek.png' },
}
const DELETE = {
  ...MOVE,
  id: 'd1',
  card: { ...FRAME, id: 'd1', action: 'delete_asset', what: { id: 'a1', name: 'leek.png' }, usedBy: [] },
  phase: 'done',
  moved: 1,
  putBack: null,
}

function recordOf(stored: object): AgentChangeRecord {
  const [record] = readAgentChangeRecords({ changes: [stored] })
  if (!record) throw new Error('the record does not read')
  return record
}

test('a move that stopped part-way says what stands and what Undo does', () => {
  expect(changeLine(recordOf(MOVE), 'Asia/Jerusalem')).toBe(
    '- 12:15: moved 2 of 5 files to the Folder ⟦Soups⟧ on the Page ⟦Noa cooks⟧, then it stopped at ⟦leek.png⟧: ⟦No room.⟧, and the rest were not moved. Undo on its card puts back the 2 files moved, and only those.',
  )
  expect(changeLiveOf(recordOf(MOVE))).toEqual({
    id: 'm1',
    phase: 'failed',
    done: 2,
    total: 5,
    problem: 'No room.',
    stoppedAt: 'leek.png',
  })
})

test('a move that was put back says so', () => {
  const undone = {
    ...MOVE,
    phase: 'undone',
    undoneAt: '2026-03-09T11:00:00Z',
    putBack: { ...MOVE.putBack, steps: [] },
  }
  expect(changeLine(recordOf(undone), 'UTC')).toMatch(
    /The Member put them back with Undo at 11:00, so nothing/,
  )
  expect(changeLiveOf(recordOf(undone))).toEqual({ id: 'm1', phase: 'undone', done: 2, total: 2 })
})

test.each([
  ['of another card', { ...MOVE, id: 'm2' }],
  ['with more steps than were done', { ...MOVE, moved: 1 }],
  ['of another Page', { ...MOVE, putBack: { ...MOVE.putBack, pageId: 'other' } }],
  ['of a delete that can be put back', { ...DELETE, putBack: MOVE.putBack }],
  ['of a delete that is undone', { ...DELETE, phase: 'undone' }],
  ['without a time', { ...MOVE, at: 'today' }],
])('a record %s is left out alone', (_, stored) => {
  expect(readAgentChangeRecords({ changes: [stored, null, DELETE] }).map(({ id }) => id)).toEqual(['d1'])
})

test('the record keeps a week and a hundred changes, by when they were made', () => {
  const made = (id: string, ago: number) => ({
    ...recordOf(DELETE),
    id,
    at: new Date(NOW - ago).toISOString(),
  })
  const kept = withAgentChange([made('old', 7 * DAY), made('held', 7 * DAY - 60_000)], made('new', 0), NOW)
  expect(kept.map(({ id }) => id)).toEqual(['new', 'held'])
  const full = Array.from({ length: 100 }, (_, index) => made(`c${index}`, index * 1000))
  const undone = withAgentChange(full, { ...made('c50', 50_000), phase: 'undone' }, NOW)
  expect(undone.findIndex(({ id }) => id === 'c50')).toBe(50)
  const more = withAgentChange(full, made('new', 0), NOW)
  expect([more.length, more.some(({ id }) => id === 'c99')]).toEqual([100, false])
})

test('a long reason for a stop is kept so that it reads again', () => {
  const stopped = { reason: 'No room. '.repeat(100), at: 'a'.repeat(300) }
  const [kept] = withAgentChange([], { ...recordOf(MOVE), stopped }, NOW)
  expect(recordOf(kept ?? {}).stopped).toEqual(kept?.stopped)
  expect(kept?.stopped?.reason).toHaveLength(500)
})

test("today's changes are those of this Computer's day", () => {
  const early = { ...recordOf(DELETE), at: '2026-03-09T01:00:00Z' }
  const told = (timeZone: string) => agentChangesTodayAnswer({ timeZone, changes: [early] }, NOW)
  expect(told('UTC')).toContain('(1):\n- 01:00: deleted the file ⟦leek.png⟧ on the Page ⟦Noa cooks⟧.')
  expect(told('America/New_York')).toMatch(/\n\nThe agent has changed nothing today\.$/)
})

test('the agent is told of cards that stand otherwise than it saw them', () => {
  const view = { timeZone: 'UTC', changes: [recordOf(MOVE), recordOf(DELETE)] }
  const same = [
    { id: 'm1', outcome: 'failed' },
    { id: 'left', outcome: 'left' },
  ] as const
  expect(agentCardsChangedNote(same, view)).toBeUndefined()
  expect(agentCardsChangedNote([{ id: 'm1', outcome: 'done' }], view)).toContain(
    '\n- 10:15: moved 2 of 5 files',
  )
})
