import { expect, test } from 'vitest'
import { readVersion } from './post-version.ts'
import { fixItLabel, sheetFix } from './version-next-steps.ts'

const passed = { passed: true, reason: null }
const version = {
  number: 1,
  madeBy: null,
  redoNote: null,
  createdAt: '2025-03-01T12:00:00Z',
  lengthSeconds: null,
  captions: { instagram: 'A', linkedin: 'B' },
  checks: null,
}
const fix = { why: 'no_time', voice: false, problems: [{ check: 4, problem: 'Too long.' }] }
const redo = { id: 'r1', ok: false, waits: { step: 'Voice', paid: [{ step: 'Voice', amount: null }] } }
const change = { note: 'Spin it', why: ' No step can. ', at: '2025-03-01T12:00:00Z' }

test('a Version keeps what reads, and nothing under names that are no caption keys', () => {
  const read = readVersion({
    ...version,
    madeBy: { id: 'u1', username: 'noa', photo: '../x' },
    checks: [passed, passed, passed, passed, { passed: false, reason: 'Dark.' }],
    fix,
    redo,
    recipeChange: change,
    redoId: 'not an id',
    platesReport: ' ',
    film: { lines: 3 },
    repairs: [],
    madeFiles: [],
  })
  expect(read).toEqual({
    ...version,
    madeBy: { id: 'u1', username: 'noa' },
    captions: { instagram: 'A' },
    editedCaptions: {},
    checks: [passed, passed, passed, passed, { passed: false, reason: 'Dark.' }],
    fix: {
      ...fix,
      reason: null,
      started: false,
      problems: [{ check: 4, problem: 'Too long.', where: null }],
    },
    redo: { ...redo, by: null },
    recipeChange: { ...change, why: 'No step can.' },
    madeFiles: [],
  })
})

test.each([
  { madeBy: undefined },
  { checks: undefined },
  { checks: [passed, passed, passed, passed] },
  { checks: [passed, passed, passed, passed, { reason: null }] },
  { lengthSeconds: 0 },
  { captions: { x: 1 } },
  { editedCaptions: null },
  { cover: { ms: -1 } },
  { pictureCount: null },
  { fix: { ...fix, cost: null } },
  { fix: { ...fix, problems: [{ check: 6, problem: 'a' }] } },
  { fix: { ...fix, why: 'constructor' } },
  { redo: { ...redo, ok: undefined } },
  { redo: { ...redo, waits: { step: 'Voice', paid: [] } } },
  { recipeChange: { ...change, why: 'a'.repeat(401) } },
])('a Version with %j does not read', broken => {
  expect(readVersion({ ...version, ...broken })).toBeUndefined()
})

test("a journal's waiting fix is sent as the sheet reads it, and its button names the cost", () => {
  const found = { step: 'voice', check: 3, problem: 'Too quiet.', fix: 'Louder.' }
  const sent = sheetFix({
    id: 'f1',
    why: 'fix_cap',
    voice: true,
    fix: { from: 'voice', notes: {}, problems: [found] },
    cost: [
      { tool: 'higgsfield', amount: 12 },
      { tool: 'heygen', amount: 2.5 },
    ],
  })
  expect(readVersion({ ...version, fix: sent })?.fix).toEqual(sent)
  expect(sent).toMatchObject({ reason: null, problems: [{ check: 3, problem: 'Too quiet.', where: null }] })
  expect([fixItLabel(sent), fixItLabel({ cost: [] })]).toEqual(['Fix it · 12 credits + $2.50', 'Fix it'])
})
