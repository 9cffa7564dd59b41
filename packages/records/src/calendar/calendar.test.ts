import { expect, test } from 'vitest'
import {
  type CalendarFilters,
  calendarEntries,
  NO_CALENDAR_FILTERS,
  postStateInSentence,
  readCalendar,
} from './calendar.ts'

const NOW = Date.parse('2025-03-05T12:00:00Z')
const CHANNELS = [
  { id: 'c1', platform: 'x', name: '' },
  { id: 'c2', platform: 'instagram', name: 'bakery' },
  { id: 'c3', platform: 'instagram', name: 'bakery2' },
  { id: 'c4', platform: 'fax', name: 'bakery' },
]
const AT = '2025-03-06T09:00:00Z'
const BODY = {
  pages: [
    { id: 'p1', name: 'Bakery', colour: '#5b3fd9', logo: '../x', timeZone: 'UTC', access: 'editor' },
    {},
  ],
  pipelines: [
    { id: 'reels', pageId: 'p1', name: 'Tips', state: 'live', channels: CHANNELS },
    { id: 'stories', pageId: 'p2', name: 'Days', state: 'live', channels: [], format: 'story' },
  ],
  posts: [
    {
      id: 'a',
      pageId: 'p1',
      pipelineId: 'reels',
      slotAt: AT,
      state: 'waiting_for_ai_usage',
      channelTimes: [{ channelId: 'c3', at: '2025-03-06T10:00:00Z' }, { channelId: 'c1', at: AT }, 7],
      name: '',
      alsoStory: 'yes',
    },
    { id: 'past', pageId: 'p2', pipelineId: 'stories', slotAt: '2025-03-01', state: 'published' },
    { id: 'lost', pageId: 'p1', pipelineId: 'gone', slotAt: AT, state: 'published' },
    { id: 'odd', pageId: 'p1', pipelineId: 'reels', slotAt: AT, state: 'liked' },
  ],
  slots: [
    { pipelineId: 'reels', at: AT },
    { pipelineId: 'stories', at: AT },
    { pipelineId: 'stories', at: '2025-03-05T12:00:00Z' },
  ],
}

function keysOf(scope?: Parameters<typeof calendarEntries>[2]) {
  const read = readCalendar(BODY)
  return read.ok ? calendarEntries(read.value, NOW, scope).map(({ key }) => key) : read.problems
}

test('the Calendar holds its Posts and the Slots ahead that none of them fills', () => {
  expect(keysOf()).toEqual(['post:past', 'post:a', `slot:stories:${AT}`])
  expect(readCalendar({ ...BODY, slots: undefined }).ok).toBe(false)
})

test('a Post goes out on each platform once, at the time of its first Channel', () => {
  const read = readCalendar(BODY)
  const entries = read.ok ? calendarEntries(read.value, NOW, { pageId: 'p1' }) : []
  expect(entries).toEqual([
    {
      key: 'post:a',
      kind: 'post',
      postId: 'a',
      pageId: 'p1',
      pipelineId: 'reels',
      title: 'Tips',
      state: 'waiting_for_ai_usage',
      at: AT,
      platforms: [
        { platform: 'instagram', at: AT },
        { platform: 'x', at: AT },
      ],
    },
  ])
})

test.each<[Partial<CalendarFilters>, readonly string[]]>([
  [{ platforms: ['instagram'] }, ['post:a']],
  [{ platforms: ['tiktok'] }, []],
  [{ noChannel: true }, ['post:past', `slot:stories:${AT}`]],
  [{ pipelines: ['stories'], states: ['published'] }, ['post:past']],
  [{ states: ['waiting'] }, ['post:a']],
])('the filters %j leave %j', (filters, keys) => {
  expect(keysOf({ filters: { ...NO_CALENDAR_FILTERS, ...filters } })).toEqual(keys)
})

test('a Pipeline without a Format belongs to the feed', () => {
  expect(keysOf({ tab: 'feed' })).toEqual(['post:a'])
  expect(keysOf({ tab: 'stories' })).toEqual(['post:past', `slot:stories:${AT}`])
})

test('a state inside a sentence keeps its capitals but the first', () => {
  expect(postStateInSentence('waiting_for_ai_usage')).toBe('waiting for AI usage')
})
