import { expect, test } from 'vitest'
import { makingJobKey, readMakingList, readMakingPost } from './making-post.ts'

const ROW = {
  pageId: 'page',
  postId: 'abc',
  pipelineId: 'line',
  deadline: '2025-03-01T12:00:00Z',
  version: 1,
  work: { kind: 'make' },
  fixCap: 'free',
  creditCaps: { higgsfield: 80 },
  ai: {},
  recipe: null,
}
const RECIPE = { version: 3, steps: [{ any: 'step' }] }

test('a row is read with what it leaves out', () => {
  expect(readMakingPost(ROW)).toEqual({
    ...ROW,
    creditCaps: { higgsfield: 80, heygen: 10 },
    ai: { claude: expect.anything(), codex: expect.anything() },
    costExtras: {},
    costOks: 0,
    stepRetries: 0,
  })
})

test.each<[object, object | undefined]>([
  [{ recipe: undefined }, undefined],
  [{ postId: '../abc' }, undefined],
  [{ version: 0 }, undefined],
  [{ creditCaps: {} }, undefined],
  [{ fixCap: 'all' }, undefined],
  [{ fixCap: 'all', elevenLabsTries: 2 }, { fixCap: 'one_post' }],
  [{ work: { kind: 'redo', redoId: 'r', note: '' } }, undefined],
  [{ work: { kind: 'fix', fixId: 'f'.repeat(101) } }, undefined],
  [{ waiting: { tool: 'canva' } }, undefined],
  [{ waiting: null, clip: null, snap: null }, {}],
  [{ waiting: { tool: 'heygen' } }, { waiting: { tool: 'heygen' } }],
  [{ waiting: { tool: 'heygen', notConnected: true } }, { waiting: { tool: 'heygen', notConnected: true } }],
  [{ snap: {} }, undefined],
  [{ recipe: { ...RECIPE, tools: 7, blueprint: {}, example: 'none' } }, { recipe: { ...RECIPE, tools: [] } }],
  [
    { costOks: 2.5, stepRetries: '3' },
    { costOks: 0, stepRetries: 0 },
  ],
  [{ costExtras: { heygen: 2, higgsfield: -1, canva: 1 } }, { costExtras: { heygen: 2 } }],
])('a row with %j', (change, read) => {
  const post = readMakingPost({ ...ROW, ...change })
  if (read) expect(post).toMatchObject(read)
  else expect(post).toBeUndefined()
})

test('a mark that does not read is left out', () => {
  const marks = { orderAgain: 'a'.repeat(101), slotDay: '2025-02-30', trial: 1, takeOver: 'away' }
  expect(readMakingPost({ ...ROW, ...marks })).toEqual(readMakingPost(ROW))
})

test('rows that do not read are counted', () => {
  const list = readMakingList({ posts: [null, ROW, {}], readAgainAt: ROW.deadline })
  expect(list).toMatchObject({
    value: { posts: [{ postId: 'abc' }], skipped: 2, readAgainAt: ROW.deadline },
  })
  expect(readMakingList([ROW])).toMatchObject({ ok: false })
})

test.each([
  [{}, 'abc/make'],
  [{ recipe: RECIPE, costOks: 2 }, 'abc/make@v3+ok2'],
  [{ work: { kind: 'fix', fixId: 'f9' }, recipe: RECIPE, stepRetries: 1 }, 'abc/fix/f9@v3+retry1'],
  [{ work: { kind: 'redo', redoId: 'r2', note: '', approved: false } }, 'abc/redo/r2/asked'],
  [{ work: { kind: 'redo', redoId: 'r2', note: '', approved: true } }, 'abc/redo/r2/approved'],
])('a job with %j', (change, key) => {
  const post = readMakingPost({ ...ROW, ...change })
  expect(post && makingJobKey(post)).toBe(key)
})
