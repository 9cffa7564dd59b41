import { expect, test } from 'vitest'
import { readHome } from './home-rows.ts'

const PAGE = {
  id: 'page',
  name: 'Hollow Bakery',
  colour: '#5b3fd9',
  logo: null,
  timeZone: 'Europe/London',
  access: 'editor',
}
const POST = {
  id: 'post',
  pageId: 'page',
  pipelineId: 'pipeline',
  pipelineName: 'Daily bread',
  slotAt: '2026-05-04T09:00:00.000Z',
  state: 'needs_approval',
}
const BARE = { ...POST, publishAt: null, reconnect: [], maker: null, manual: false }
const FAILED = { passed: false, reason: 'The video has no sound.' }
const PASSED = { passed: true, reason: null }
const FIX_FACTS = { checks: [PASSED, PASSED, FAILED, PASSED, PASSED], fix: null }

test('what does not read leaves its own card out, or itself', () => {
  expect(readHome({ pages: [] })).toBeUndefined()
  expect(
    readHome({
      pages: [PAGE, { ...PAGE, making: false }, { ...PAGE, name: '' }],
      posts: [POST, { ...POST, slotAt: 'soon' }, { ...POST, state: 'lost' }, null],
    }),
  ).toEqual({
    pages: [
      { ...PAGE, making: true },
      { ...PAGE, making: false },
    ],
    posts: [BARE],
  })
})

test.each([
  [{ publishNow: 'yes', manual: 1, autopilot: false, publishAt: 'soon' }, {}],
  [{ reconnect: ['instagram', 'myspace'] }, { reconnect: ['instagram'] }],
  [
    { failure: { step: 'Video', why: '' }, heldBack: { short: 'No sound.', long: '' } },
    { heldBack: { short: 'No sound.' } },
  ],
  [{ clipAt: POST.slotAt, expiresAt: POST.slotAt }, { expiresAt: POST.slotAt }],
  [{ fixFacts: FIX_FACTS }, { fixFacts: FIX_FACTS, needsFix: true }],
  [{ fixFacts: { checks: [PASSED], fix: null } }, { fixFacts: { checks: [PASSED], fix: null } }],
  [{ state: 'scheduled', fixFacts: FIX_FACTS }, { state: 'scheduled' }],
])('a Post sent with %j has %j of it', (sent, read) => {
  expect(readHome({ pages: [], posts: [{ ...POST, ...sent }] })?.posts).toEqual([{ ...BARE, ...read }])
})
