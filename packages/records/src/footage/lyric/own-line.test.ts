/*
 * Checks how an AI answer and shop cards become a timed plan, how bad lines are reported, and how
 * stretches of a song are picked and dealt out to Posts. The expected times follow from dividing
 * the stretch evenly among lines and cards.
 */
import { expect, test } from 'vitest'
import { parseLinePlan } from './lyric-plan.ts'
import { loudestStretches, readOwnLinePlan, stretchFor } from './own-line.ts'

const line = (text: string, more = {}) => ({ text, motion: 'type', zone: 'upper', ...more })
/**
 * The number 7 in the emphasis is dropped because it is not text, and "LATE" is accepted because
 * case is ignored when it is compared with the line's words.
 */
const answer = {
  title: 'Lamp',
  caption: 'A lamp',
  hashtags: [],
  accent: 'sky',
  lines: [line(' Light  for late nights ', { emphasis: ['LATE', 7] }), line("Don't wait")],
}

test('lines and cards share the stretch, and the plan can be read as any other', () => {
  // The blank card takes no share, so three entries divide 15 - 0.5 - 0.4 = 14.1 seconds into 4.7
  // each. Times count from the start of the stretch, not of the song. Words arrive within 1.4
  // seconds, 0.7 for each of two, but those of a slam card all start at 9.9.
  const plan = readOwnLinePlan(answer, { start: 31, seconds: 15 }, { cards: ['Lamp, $20', ' '] })
  expect(plan).toMatchObject({
    value: {
      from: 1,
      to: 3,
      start: 31,
      end: 46,
      seconds: 15,
      lines: [
        { text: 'Light for late nights', emphasis: ['LATE'], start: 0.5, end: 5.2 },
        { start: 5.2, end: 9.9, words: [{ end: 5.9 }, { word: 'wait', start: 5.9, end: 6.6 }] },
        {
          ...{ n: 3, text: 'Lamp, $20', motion: 'slam', zone: 'lower', emphasis: [], start: 9.9, end: 14.6 },
          words: [{ start: 9.9 }, { word: '$20', start: 9.9 }],
        },
      ],
    },
  })
  expect(plan.ok && parseLinePlan(JSON.parse(JSON.stringify(plan.value)))).toEqual(plan)
})

test('lines that cannot be drawn are refused', () => {
  // "stay with" is split into two words that the line has, so only "go" is reported. The fourth
  // line is sound and only breaks the count.
  const lines = [
    line('a'.repeat(71), { zone: 'top' }),
    line('Stay with us', { emphasis: ['go', 'stay with'] }),
    {},
    line('b'),
  ]
  expect(readOwnLinePlan({ ...answer, lines, youtube_description: 5 }, { start: 0, seconds: 15 })).toEqual({
    ok: false,
    problems: [
      'The youtube_description is not text of at most 5000 characters.',
      'Write 1 to 3 lines (there are 4).',
      'Line 1 is 71 characters; at most 70, so it can be read while it is up.',
      'Line 1 has the zone "top", which is not one of upper, middle, lower.',
      'Line 2 stresses "go", which it does not have.',
      'Line 3 has no text.',
    ],
  })
})

// In the first case second 20 starts the loudest window, with a sum of -80. Those from 30 to 50
// tie at -200, and the sort keeps ties in song order, so 30 and then 40 follow.
test.each([
  [
    'the loudest, then the next that is clear of it',
    [...Array(20).fill(-30), ...Array(10).fill(-8), ...Array(30).fill(-20)],
    60,
    [20, 30, 40],
  ],
  ['the first ones of an even song', Array(60).fill(-10), 60, [0, 10, 20]],
  ['the whole of a short song', Array(8).fill(-10), 8, [0]],
  ['the start of a song whose loudness is not known', [], 60, [0]],
])('the stretches are %s', (_, loudness, seconds, starts) => {
  expect(loudestStretches(loudness, seconds, 10).map(({ start }) => start)).toEqual(starts)
})

test('a Post keeps its stretch', () => {
  const stretches = [0, 10, 20].map(start => ({ start, seconds: 10 }))
  const posts = Array.from({ length: 30 }, (_, n) => `post-${n}`)
  expect(stretchFor(stretches, 'post-1')).toBe(stretchFor(stretches, 'post-1'))
  // Thirty seeds are enough here to reach all three stretches.
  expect(new Set(posts.map(post => stretchFor(stretches, post)))).toEqual(new Set(stretches))
})
