import { expect, test } from 'vitest'
import { DAY_MS } from '../core/calendar-days.ts'
import { costOk } from '../costs/cost-ok.ts'
import type { MemberAccess } from '../people/page.ts'
import type { CarryOnPreview } from './carry-on.ts'
import {
  canTakeOver,
  readPostMaker,
  readTakeOverRefused,
  type TakeOverPost,
  takeOverOffer,
  takeOverRefusalText,
  takeOverWindow,
} from './take-over.ts'

const NOW = Date.UTC(2025, 2, 1)
const MAKER = { id: 'm', username: 'ann', you: false, offline: true } as const
const POST: TakeOverPost = { state: 'creating', maker: MAKER, slotAt: timeIn(DAY_MS), publishAt: null }

function timeIn(ms: number): string {
  return new Date(NOW + ms).toISOString()
}

test.each<[string, Partial<TakeOverPost>, boolean, MemberAccess?]>([
  ['whose Maker is offline', {}, true],
  ['whose making failed', { state: 'failed', failure: {} }, true],
  ['that failed to go out', { state: 'failed' }, false],
  ['for a Viewer', {}, false, 'viewer'],
  ['on Autopilot', { autopilot: true }, false],
  ['of their own', { maker: { ...MAKER, you: true } }, false],
  [
    'of their own that another computer of theirs has, days ahead and on Autopilot',
    { maker: { ...MAKER, you: true, elsewhere: true }, autopilot: true, publishAt: timeIn(3 * DAY_MS) },
    true,
  ],
  ['whose Maker is online', { maker: { ...MAKER, offline: false } }, false],
  ['that is made again', { maker: { ...MAKER, remake: true } }, false],
  ['without a Maker', { maker: null }, false],
  ['that goes out later than its Slot', { publishAt: timeIn(2 * DAY_MS) }, false],
])('whether a Member may take over a Post %s', (_, change, may, access = 'editor') => {
  expect(canTakeOver({ ...POST, ...change }, access, NOW)).toBe(may)
})

test.each([
  [DAY_MS, 'open'],
  [DAY_MS + 1000, 'early'],
  [0, 'closed'],
])('%i ms before it goes out, taking a Post over is %s', (left, window) => {
  expect(takeOverWindow({ slotAt: timeIn(left), publishAt: null }, NOW)).toBe(window)
})

test('a Maker without a name, or who may be on- or offline, is none', () => {
  expect(readPostMaker({ ...MAKER, remake: 1, photo: '../a' })).toEqual(MAKER)
  expect(readPostMaker({ ...MAKER, username: '' })).toBeUndefined()
  expect(readPostMaker({ ...MAKER, offline: undefined })).toBeUndefined()
})

const FREE = costOk([], {})
const PAID = costOk(
  [
    { tool: 'higgsfield', step: 'Plates', job: 'Plates', amount: 37.5, kind: 'exact' },
    { tool: 'heygen', step: 'Host', job: 'Video', amount: 4.83, kind: 'exact' },
  ],
  {},
)
const STEPS = [{ step: { id: 'a', name: 'A' }, creditsUsed: 0 }]

test('carrying on is offered first, each way with its cost', () => {
  const { ways, chosen } = takeOverOffer({ available: true, steps: STEPS }, FREE, PAID)
  expect(chosen).toBe('carry_on')
  expect(ways).toMatchObject([
    { way: 'carry_on', cost: 'Nothing more to pay', receipt: FREE, unavailable: null },
    { way: 'start_over', cost: 'Higgsfield 37.5 credits, HeyGen $4.83', receipt: PAID, unavailable: null },
  ])
})

test.each([
  [FREE, ['Plates'], /on this computer\.$/],
  [PAID, [], /on this computer\.$/],
  [PAID, ['Host'], /Paid for again: Host\.$/],
  [PAID, ['Host', 'Plates'], /every paid step is paid for again\.$/],
])('starting over says what is paid for again', (receipt, paid, note) => {
  const { ways } = takeOverOffer({ available: true, steps: STEPS, paid }, FREE, receipt)
  expect(ways[1]?.note).toMatch(note)
})

test('a Post whose video lies on the other computer alone is carried on, and not started over', () => {
  const offer = (preview: CarryOnPreview) =>
    takeOverOffer({ ...preview, videoElsewhere: true }, FREE, PAID).ways.map(({ unavailable }) => unavailable)
  const why = expect.stringContaining('only on the computer that began it')
  expect(offer({ available: true, steps: STEPS })).toEqual([null, why])
  expect(offer({ available: false, reason: 'nothing_made' })).toEqual([why, why])
})

test.each([
  [
    { available: false, reason: 'files_not_online', step: 'Voice' } as const,
    FREE,
    /^The files of Voice are not online/,
  ],
  [{ available: true, steps: STEPS } as const, null, /^Nothing has been made/],
])('a way that cannot be taken says why', (preview, receipt, why) => {
  const { ways, chosen } = takeOverOffer(preview, receipt, PAID)
  expect(chosen).toBe('start_over')
  expect(ways[0]).toMatchObject({
    cost: null,
    receipt: null,
    unavailable: expect.stringMatching(why),
  })
})

test('a refusal is read with the state of the Post, and says what to do', () => {
  const refused = readTakeOverRefused({ error: 'not_being_made', state: 'unclaimed' })
  expect(refused).toEqual({ refusal: 'not_being_made', state: 'unclaimed' })
  expect(takeOverRefusalText('not_being_made', 'unclaimed')).toBe(
    'This Post was let go. Pick it up to make it.',
  )
  expect(readTakeOverRefused({ error: 'constructor' })).toBeNull()
})
