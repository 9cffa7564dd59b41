/*
 * Fixes how the Stats numbers are worded, which requests are accepted, which days a period covers,
 * and which answers are read. The tables sit on the edges where rounding changes the unit or the
 * number of decimals.
 */
import { expect, test } from 'vitest'
import {
  checkStatsAsk,
  formatCount,
  formatHeadlineValue,
  formatWatchSeconds,
  MINUS,
  readStatsView,
  statsWindows,
} from './stats-headline.ts'

// The unit is chosen after rounding: 999.5 becomes 1.0K and not 1000, and 999,500 becomes 1.0M and
// not 1000K. From 10K on the decimal goes.
test.each([
  [0.4, '0'],
  [999, '999'],
  [999.5, '1.0K'],
  [1250, '1.3K'],
  [9949, '9.9K'],
  [9950, '10K'],
  [999_499, '999K'],
  [999_500, '1.0M'],
])('%d is counted as %s', (count, words) => {
  expect(formatCount(count)).toBe(words)
})

// 59.95 rounds to 60.0 and so moves on to minutes. Minutes do not turn into hours, and seconds
// after them keep two digits.
test.each([
  [59.94, '59.9s'],
  [59.95, '1m 00s'],
  [125.4, '2m 05s'],
  [3600, '60m 00s'],
])('%d seconds are watched as %s', (seconds, words) => {
  expect(formatWatchSeconds(seconds)).toBe(words)
})

// A gain that rounds to zero carries no sign, from either side.
test.each([
  [1234, '+1.2K'],
  [-1234, `${MINUS}1.2K`],
  [0.4, '0'],
  [-0.5, '0'],
])('a gain of %d is %s', (gain, words) => {
  expect(formatHeadlineValue('gain', gain)).toBe(words)
})

// Empty texts fall back to the defaults, but a 0 as the Pipeline is refused. Days may be a text of
// digits, even with a leading zero, but not a decimal.
test.each([
  [['028'], { days: 28, platform: 'all', pipeline: null, tab: 'all' }],
  [[7, 'x', 'line1', 'stories'], { days: 7, platform: 'x', pipeline: 'line1', tab: 'stories' }],
  [[90, '', '', ''], { days: 90, platform: 'all', pipeline: null, tab: 'all' }],
  [['28.0'], undefined],
  [[14], undefined],
  [[7, 'myspace'], undefined],
  [[7, 'all', 'line.1'], undefined],
  [[7, 0], undefined],
])('Stats for %j are %j', ([days, platform, pipeline, tab], value) => {
  expect(checkStatsAsk(days, platform, pipeline, tab)).toEqual(value ? { ok: true, value } : { ok: false })
})

// Today counts as the last of the seven days, though it is only 15:00. Each window ends where the
// next begins, so no moment falls in both.
test('a period is compared with the one before, in whole days of UTC', () => {
  expect(statsWindows(Date.parse('2026-03-10T15:00Z'), 7)).toEqual({
    current: { from: '2026-03-04T00:00:00.000Z', until: '2026-03-11T00:00:00.000Z' },
    previous: { from: '2026-02-25T00:00:00.000Z', until: '2026-03-04T00:00:00.000Z' },
    followers: { end: '2026-03-10', start: '2026-03-03', previousStart: '2026-02-24' },
  })
})

const ASKED = { pageId: 'page1', days: 7, platform: 'all' } as const
const CARDS = ['views', 'engagement', 'followers', 'watch'].map(key => ({
  key,
  label: key,
  value: 1,
  change: null,
  note: '',
  why: null,
}))
/**
 * A card may lack its number, but then it cannot have a change either.
 */
const EMPTY = { ...CARDS[0], value: null, why: '' }
const CHANGE = { kind: 'percent', value: 5, direction: 'up', text: '5%' }
const FOUR = 'The answer is not the Stats of four numbers.'
const NOT_ASKED = 'The answer is not the Stats of the period, platform, tab and Pipeline that were asked for.'

test.each([
  ['four cards', {}, undefined],
  ['a card without a number', { cards: [EMPTY, ...CARDS.slice(1)] }, undefined],
  ['a change of no number', { cards: [{ ...EMPTY, change: CHANGE }, ...CARDS.slice(1)] }, FOUR],
  ['cards in another order', { cards: CARDS.toReversed() }, FOUR],
  ['three cards', { cards: CARDS.slice(1) }, FOUR],
  ['another tab', { tab: 'feed' }, NOT_ASKED],
])('Stats with %s are read or refused', (_, more, problem) => {
  const headline = { days: 7, platform: 'all', updatedAt: null, cards: CARDS, ...more }
  // The unknown platform is dropped without a refusal, and the known ones come back in another
  // order than given.
  const read = readStatsView({ pageId: 'page1', platforms: ['x', 'fax', 'instagram'], headline }, ASKED)
  expect(read.ok ? read.value.platforms : read.problems).toEqual(problem ? [problem] : ['instagram', 'x'])
})
