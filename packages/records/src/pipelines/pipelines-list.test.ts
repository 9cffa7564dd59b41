import { expect, test } from 'vitest'
import { spokenIn } from '../core/words.ts'
import type { Cadence } from './cadence/cadence.ts'
import { cadenceLine, cadencePhrases } from './cadence/cadence-words.ts'
import { pipelineNeeds, readPipelinesList } from './pipelines-list.ts'

const CHANNEL = { id: 'c1', platform: 'instagram', name: 'studio', state: 'connected' }
const ENTRY = {
  id: 'p1',
  name: 'Tips',
  goal: '',
  state: 'live',
  autonomy: 'manual',
  publishedPosts: 3,
  channels: [CHANNEL],
  posts: [{ id: 'a', state: 'unclaimed', slotAt: '2025-03-03T18:00:00Z', madeWork: true }],
  cadence: [{ period: 'day', time: '18:00', channelTimes: [{ channelId: 'c1', time: '19:00' }] }],
}
const SEEN = [true, true, true, ...new Array(7).fill(false)]
const TIP = { key: 'note 0123456789abcd', text: 'Too dark', seenOn: SEEN, postId: 'a', version: 1, note: 0 }

function readWith(entry: object, list: object = {}) {
  const body = { pageId: 'page', pageName: 'Studio', pageTimeZone: 'europe/london', access: 'editor' }
  return readPipelinesList({ ...body, pipelines: [{ ...ENTRY, ...entry }], ...list }, 'page')
}

test('a list reads with what the Cadence editor and the hints need', () => {
  const read = readWith({ madeFrom: 'recipe', noteTip: TIP }, { xAllowance: { ofAMonth: 20 } })
  expect(read).toMatchObject({
    ok: true,
    value: {
      pageTimeZone: 'Europe/London',
      xAllowance: { ofAMonth: 20 },
      pipelines: [{ format: 'reel', endsOn: null, posts: [{ madeWork: true }], noteTip: TIP }],
    },
  })
  expect(read.ok && read.value.pipelines[0]).not.toHaveProperty('madeFrom')
})

test.each([
  [
    { channels: [CHANNEL, { ...CHANNEL, platform: 'other' }], cadence: 5 },
    ['The Channels of Pipeline 1 include one this app cannot show.'],
  ],
  [
    { cadence: [{ period: 'day', time: '25:00' }] },
    ['The Cadence of Pipeline 1 is not one this app can show.'],
  ],
  [{ format: 'radio' }, ['Pipeline 1: It has a Format or Format setting this app does not know.']],
  [
    { id: '../x', endsOn: '2025-02-30' },
    ['Pipeline 1 has no usable id.', 'Pipeline 1 has an end date that is not a day.'],
  ],
])('an entry that does not read says why (%#)', (entry, problems) => {
  expect(readWith(entry)).toEqual({ ok: false, problems })
})

test('an answer about another Page tells that beside all else that is wrong', () => {
  expect(readWith({}, { pageId: 'other', pipelines: [ENTRY, ENTRY, null] })).toEqual({
    ok: false,
    problems: [
      'The online service answered with another Page than the one asked for.',
      'Pipeline 3 is not a Pipeline.',
    ],
  })
})

test.each([
  { noteTip: { ...TIP, seenOn: SEEN.slice(1) } },
  { noteTip: { ...TIP, seenOn: [false, ...SEEN.slice(1)] } },
  {
    suggestion: { kind: 'keeps_needing_you', neededYou: 2, mostFor: null, posts: [{ id: 'a', topic: null }] },
  },
  { suggestion: { kind: 'autopilot', neededNothing: 11 } },
])('a hint that does not read is left out and nothing is said of it (%#)', hint => {
  const read = readWith(hint)
  expect(read.ok && Object.keys(read.value.pipelines[0] ?? {})).not.toContain(Object.keys(hint)[0])
})

test('a Pipeline needs each platform once whose login does not work', () => {
  const channel = { id: 'a', platform: 'tiktok', name: '', state: 'login_expired' } as const
  expect(pipelineNeeds([channel, { ...channel, platform: 'x', state: 'connected' }, channel])).toEqual([
    'TikTok',
  ])
})

const CADENCE: Cadence = [
  { period: 'week', days: ['mon', 'sun'], time: '18:00', channelTimes: [] },
  { period: 'week', days: ['mon', 'sun'], time: '09:00', channelTimes: [] },
  { period: 'day', time: '12:00', channelTimes: [{ channelId: 'a', time: '13:00', timeZone: null }] },
  { period: 'month', days: [1, 22, 31], time: '12:00', channelTimes: [] },
]

test('a Cadence in words names each group of days once, its times by the clock', () => {
  expect(cadenceLine(CADENCE)).toBe(
    'Mon, Sun at 09:00 and 18:00; every day at 12:00; on the 1st, 22nd and 31st of each month at 12:00, some Channels at their own times',
  )
  expect(cadencePhrases(CADENCE.slice(0, 2), true).line).toBe('on Mon, Sun at 09:00 and 18:00')
  expect(spokenIn('he', () => cadencePhrases(CADENCE.slice(0, 1)).line)).toMatch(/^(Sun|א).*, /)
})
