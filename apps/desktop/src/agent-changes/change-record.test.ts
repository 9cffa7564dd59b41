import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { MoveShown } from '@vellora/records/agent/changes/agent-files.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { SessionState } from '@vellora/records/people/session-state.ts'
import { expect, onTestFinished, test } from 'vitest'
import { testSession } from '../session/fixtures/test-session.ts'
import { createChangeRecord } from './change-record.ts'

const MOVES = ['a', 'b', 'c'].map(assetId => ({ assetId, from: 'old', to: 'new' }))

function moveCard(id: string): MoveShown {
  return {
    kind: 'change',
    id,
    action: 'move_asset',
    pageId: 'page',
    count: 3,
    noun: 'files',
    to: { id: 'new', name: 'New' },
  }
}

async function computer() {
  const root = await mkdtemp(join(tmpdir(), 'change-record-'))
  onTestFinished(() => rm(root, { recursive: true }))
  const world = { userId: 'noa', now: Date.parse('2026-03-01T10:00:00Z'), warnings: [] as string[] }
  const session = testSession().state()
  const state = (): SessionState =>
    session.phase === 'signed_in' ? { ...session, user: { ...session.user, id: world.userId } } : session
  const logger = { warn: (line: string) => void world.warnings.push(line) }
  return {
    root,
    world,
    start: () => createChangeRecord({ root, session: { state }, logger, now: () => world.now }),
  }
}

test('a move that failed part way is undone after a restart, and forgotten after a week', async () => {
  const { world, start } = await computer()
  const first = start()
  first.asked(moveCard('move'), 'Cats')
  // As a sentence, it is said in the window's language after the restart, too.
  const reason = sentence('{name} is busy.', { name: 'Hollowfern' })
  const undoSteps = MOVES.slice(0, 2)
  first.settled({ id: 'move', phase: 'failed', done: 2, problem: reason, stoppedAt: 'c.png', undoSteps })
  await first.written()

  world.now += DAY_MS
  const second = start()
  const kept = { at: '2026-03-01T10:00:00.000Z', moved: 2, stopped: { reason, at: 'c.png' } }
  expect(await second.read()).toMatchObject([{ ...kept, phase: 'failed', putBack: { steps: undoSteps } }])
  second.settled({ id: 'move', phase: 'undone', done: 0, undoSteps: [] })
  expect(await second.read()).toMatchObject([
    { ...kept, phase: 'undone', undoneAt: '2026-03-02T10:00:00.000Z', putBack: { steps: [] } },
  ])
  world.now += 6 * DAY_MS
  expect(await second.read()).toEqual([])
})

test('only cards that changed something are kept, each for the Member who was asked', async () => {
  const { world, start } = await computer()
  const record = start()
  const ends = [
    { id: 'one', phase: 'done', done: 3 },
    { id: 'two', phase: 'done', done: 3 },
    { id: 'untouched', phase: 'failed', done: 0 },
    { id: 'cancelled', phase: 'cancelled', done: 0 },
  ] as const
  for (const { id } of ends) record.asked(moveCard(id), 'Cats')
  world.userId = 'amir'
  for (const end of ends) record.settled({ ...end, undoSteps: MOVES.slice(0, end.done) })
  expect(await record.read()).toEqual([])
  world.userId = 'noa'
  expect((await record.read()).map(({ id }) => id)).toEqual(['two', 'one'])
})

test('a record that cannot be written is logged, and holds up no quit', async () => {
  const { root, world, start } = await computer()
  await writeFile(join(root, 'noa'), 'a file where the folder should be')
  const record = start()
  record.asked(moveCard('move'), 'Cats')
  record.settled({ id: 'move', phase: 'done', done: 3, undoSteps: MOVES })
  await record.written()
  expect(world.warnings).toEqual([
    expect.stringMatching(/^A change of the agent's could not be kept in its record \(E\w+\)\.$/),
  ])
})
