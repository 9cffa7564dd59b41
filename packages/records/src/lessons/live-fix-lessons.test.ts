import { expect, test } from 'vitest'
import type { Repair } from '../checks/fixes/repairs.ts'
import type { Lesson } from './lessons.ts'
import { askedLesson, liveFixLessons, readPostFaults } from './live-fix-lessons.ts'

const REPAIR: Repair = {
  round: 1,
  finding: { check: 3, problem: 'The captions are 3 px too low.' },
  way: 'code',
  action: 'captions',
  step: 'layout',
  cost: { free: true },
  outcome: 'fixed',
}
const KEY = 'live 3 layout the-captions-are-px-too-low'
const OTHER = { postId: 'p', faults: ['live 1 script dull'] }
const SAME = { postId: 'q', faults: [KEY] }

test('a fault becomes a Lesson when it was fixed on one of the nine Posts before', () => {
  const facts = { repairs: [REPAIR, REPAIR], lessons: [] }
  const draft = { key: KEY, text: REPAIR.finding.problem, origin: 'live_fix', fault: KEY }
  expect(liveFixLessons({ ...facts, earlier: [...Array(8).fill(OTHER), SAME] })).toEqual([draft])
  expect(liveFixLessons({ ...facts, earlier: [...Array(9).fill(OTHER), SAME] })).toEqual([])
})

test.each([
  ['is not fixed', { ...REPAIR, outcome: 'undone' as const }, {}],
  ['a Lesson tells of by its key', REPAIR, { origin: 'live_fix', key: KEY }],
  ['a Lesson tells of in its words', REPAIR, { origin: 'build_fix', text: 'the captions are 3 px too low' }],
] satisfies [string, Repair, Partial<Lesson>][])(
  'a fault that %s teaches nothing new',
  (_, repair, known) => {
    const lesson: Lesson = {
      id: 'l',
      key: 'k',
      text: 'Else.',
      origin: 'added',
      whose: 'member',
      at: '2026-01-01T00:00:00Z',
      checked: false,
      ...known,
    }
    expect(liveFixLessons({ repairs: [repair], earlier: [SAME], lessons: [lesson] })).toEqual([])
  },
)

test.each([
  ['Keep the line on top short.', { everyPost: true as const }, 'Keep the line on top short.'],
  ['Keep the line on top short.', {}, undefined],
  ['We close at 20:00. Shorten this.', { lasting: 'We close at 20:00.' }, 'We close at 20:00.'],
  ['Add music.', { everyPost: true as const }, undefined],
  ['Shorten this, and always add music.', { lasting: 'Always add music.' }, undefined],
])('the note "%s" with %j teaches: %s', (note, more, text) => {
  const route = { kind: 'step', step: 'layout', why: '', ...more } as const
  const lesson = text && { key: 'asked redo r', text, origin: 'asked' }
  expect(askedLesson({ id: 'r', note }, route)).toEqual(lesson)
})

test('Posts are read one by one, and no list is no answer', () => {
  expect(readPostFaults({ posts: [SAME, { postId: 1 }, null] })).toEqual([SAME])
  expect(readPostFaults([])).toBeUndefined()
})
