import { expect, test } from 'vitest'
import { checkCadence } from './cadence.ts'
import { cadenceEditProblems, sameCadence } from './cadence-edit.ts'
import { postsKeepingOldTimes } from './cadence-posts.ts'
import { cadenceSaveProblemText, checkCadenceSaveBody, readSavedCadence } from './cadence-save.ts'

const row = { period: 'day', time: '09:00' }
const on = (...days: readonly string[]) => ({ ...row, period: 'week', days })
const own = (entry: object) => [{ ...row, channelTimes: [{ channelId: 'ig', time: '10:00', ...entry }] }]

function problemsOf(typed: unknown): readonly string[] {
  const checked = checkCadence(typed, ['ig'])
  return checked.ok ? [] : checked.problems.map(({ field, rule }) => `${field} ${rule}`)
}

test.each<[unknown, readonly string[]]>([
  [undefined, ['cadence required']],
  [{}, ['cadence invalid']],
  [Array(21).fill(null), ['cadence too_many']],
  [[], []],
  [[null], ['cadence.0 invalid']],
  [[{}], ['cadence.0.period required', 'cadence.0.time required']],
  [
    [
      { ...row, time: '24:00' },
      { ...row, time: '9:00' },
    ],
    ['cadence.0.time invalid', 'cadence.1.time invalid'],
  ],
  [[{ ...row, period: 'week', days: [] }], ['cadence.0.days required']],
  [[{ ...row, period: 'week', days: ['monday'] }], ['cadence.0.days invalid']],
  [[{ ...row, period: 'month', days: [0] }], ['cadence.0.days invalid']],
  [[{ ...row, channelTimes: null }], ['cadence.0.channelTimes invalid']],
  [own({}), []],
  [own({ time: null }), ['cadence.0.channelTimes.0 required']],
  [own({ channelId: 'fb' }), ['cadence.0.channelTimes.0.channelId unknown_channel']],
  [own({ timeZone: 'Etc/GMT+3' }), ['cadence.0.channelTimes.0.timeZone invalid']],
  [
    [{ ...row, channelTimes: [own({})[0]?.channelTimes[0], own({})[0]?.channelTimes[0]] }],
    ['cadence.0.channelTimes.1.channelId duplicate'],
  ],
])('%j has the problems %j', (typed, expected) => {
  expect(problemsOf(typed)).toEqual(expected)
})

test('days are kept once and in order, zones in their right spelling', () => {
  const checked = checkCadence(
    [
      { period: 'week', days: ['fri', 'mon', 'mon'], time: '09:00' },
      { period: 'month', days: [31, 1, 31], time: '09:00' },
      { ...row, days: ['mon'], channelTimes: [{ channelId: 'ig', timeZone: 'europe/berlin' }] },
    ],
    ['ig'],
  )
  expect(checked).toEqual({
    ok: true,
    value: [
      { period: 'week', days: ['mon', 'fri'], time: '09:00', channelTimes: [] },
      { period: 'month', days: [1, 31], time: '09:00', channelTimes: [] },
      { ...row, channelTimes: [{ channelId: 'ig', time: null, timeZone: 'Europe/Berlin' }] },
    ],
  })
})

test('the editor says what is wrong at its place', () => {
  expect(cadenceEditProblems(own({ timeZone: 'Mars/Base' }), ['ig'])).toEqual([
    { row: 0, part: 'channelTime', channelId: 'ig', text: 'That time zone is not one Vellora knows.' },
  ])
  expect(cadenceEditProblems([{ period: 'year', time: '09:00' }], [])).toEqual([
    { row: 0, part: 'period', channelId: null, text: 'Choose how often this row posts.' },
  ])
})

test.each<[string, readonly object[], readonly number[]]>([
  ['the same row again', [row, { ...row, time: '18:00' }, row], [2]],
  ['a Monday after every day', [row, on('mon')], [1]],
  ['a Monday before every day', [on('mon'), row], [0]],
  ['a Monday whose Channels have other times, before every day', [{ ...own({})[0], ...on('mon') }, row], []],
  ['days that meet only in part', [on('mon', 'tue'), on('tue', 'wed')], []],
])('of %s, the row that brings no Post is named', (_, rows, needless) => {
  const problem = { part: 'time', channelId: null, text: 'Another row has this time already.' }
  expect(cadenceEditProblems(rows, ['ig'])).toEqual(needless.map(at => ({ row: at, ...problem })))
})

test('the order of rows makes another Cadence, that of Channel times does not', () => {
  const times = ['a', 'b'].map(channelId => ({ channelId, time: '10:00', timeZone: null }))
  const first = { period: 'day', time: '09:00', channelTimes: times } as const
  const second = { ...first, time: '18:00' }
  expect(sameCadence([first], [{ ...first, channelTimes: times.toReversed() }])).toBe(true)
  expect(sameCadence([first, second], [second, first])).toBe(false)
})

test('a save names its Cadences, and a wrong one is named with its place', () => {
  const checked = checkCadenceSaveBody({ cadence: [{ ...row, time: '' }] })
  expect(checked.ok ? [] : checked.problems.map(cadenceSaveProblemText)).toEqual([
    'The Cadence edit does not say which Cadence it was made from.',
    'The Cadence is not right (cadence.0.time: invalid).',
  ])
})

test.each([
  [0, true],
  [-1, false],
  [1.5, false],
  [undefined, false],
])('an answer that says %s Posts were removed is read: %s', (removedPosts, expected) => {
  expect(readSavedCadence({ cadence: own({}), removedPosts }).ok).toBe(expected)
})

test('of the Posts at old times, only those count that still come', () => {
  const slotAt = '2031-03-10T12:00:00.000Z'
  const states = ['creating', 'scheduled', 'needs_approval', 'failed', 'unclaimed', 'expired']
  const posts = states.map(state => ({ state, slotAt, madeWork: true }))
  const [saved, cadence] = ['12:00', '18:00'].map(
    time => [{ period: 'day', time, channelTimes: [] }] as const,
  )
  if (!saved || !cadence) return expect.unreachable()
  const plan = { pageTimeZone: 'UTC', cadence, endsOn: null, channelIds: [] }
  const kept = (isAutopilot: boolean) =>
    postsKeepingOldTimes(plan, saved, posts, Date.parse('2031-03-10T08:00:00.000Z'), isAutopilot)
  expect([kept(true), kept(false)]).toEqual([
    { keeps: 2, keepsScheduled: 1, keepsOnChannels: 0 },
    { keeps: 3, keepsScheduled: 1, keepsOnChannels: 0 },
  ])
})

test.each<[string, object, number]>([
  ['keeps the old one', {}, 1],
  ['has the new one already', { channelTimes: [{ channelId: 'fb', at: '2031-03-10T21:00:00.000Z' }] }, 0],
  ['was moved as a whole', { publishAt: '2031-03-11T09:00:00.000Z' }, 0],
  ['does not go out there', { channelIds: ['ig'] }, 0],
])('when a Channel gets another time in a Slot, its Post %s', (_, given, keepsOnChannels) => {
  const post = { state: 'scheduled', slotAt: '2031-03-10T12:00:00.000Z', ...given }
  const saved = [{ period: 'day', time: '12:00', channelTimes: [] }] as const
  const cadence = saved.map(each => ({
    ...each,
    channelTimes: [{ channelId: 'fb', time: '21:00', timeZone: null }],
  }))
  const plan = { pageTimeZone: 'UTC', cadence, endsOn: null, channelIds: ['ig', 'fb'] }
  expect(postsKeepingOldTimes(plan, saved, [post], Date.parse('2031-03-10T08:00:00.000Z'), false)).toEqual({
    keeps: 0,
    keepsScheduled: 0,
    keepsOnChannels,
  })
})
