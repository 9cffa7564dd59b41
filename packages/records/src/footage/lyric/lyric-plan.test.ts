import { expect, test } from 'vitest'
import { parseLinePlan, readLinePlan } from './lyric-plan.ts'

const texts = ['Hold me now', 'Stay by my side', 'Never let go']
const timings = {
  seconds: 60,
  heard: 1,
  lines: texts.map((text, index) => {
    const start = 10 + index * 5
    const words = text
      .split(' ')
      .map((word, place) => ({ word, start: start + place, end: start + place + 1, heard: true }))
    return { n: index + 1, text, start, end: start + words.length, words }
  }),
}
const rules = { minSeconds: 5, maxSeconds: 20 }
const line = (n: unknown, more = {}) => ({ n, motion: 'rise', zone: 'lower', emphasis: [], ...more })
const answer = {
  title: ' Neon ',
  caption: 'A night',
  hashtags: ['#music', 'music', 'night'],
  youtube_description: ' ',
  accent: 'gold',
  from: 1,
  to: 2,
  lines: [line(2, { emphasis: ['side', 'MY side!'] }), line(1)],
}

const problemsOf = (changes: object, asked = {}) => {
  const read = readLinePlan({ ...answer, ...changes }, timings, rules, asked)
  return read.ok ? [] : read.problems
}

test("a plan's lines are timed from the start of its clip, and its file can be read", () => {
  const plan = readLinePlan(answer, timings, rules)
  expect(plan).toMatchObject({
    value: { title: 'Neon', hashtags: ['music', 'night'], start: 9.4, end: 20, seconds: 10.6 },
  })
  if (!plan.ok) return
  expect(plan.value).not.toHaveProperty('youtube_description')
  expect(plan.value.lines[1]).toEqual({
    ...line(2),
    text: 'Stay by my side',
    emphasis: ['side', 'my'],
    start: 5.6,
    end: 9.6,
    words: [
      { word: 'Stay', start: 5.6, end: 6.6 },
      { word: 'by', start: 6.6, end: 7.6 },
      { word: 'my', start: 7.6, end: 8.6 },
      { word: 'side', start: 8.6, end: 9.6 },
    ],
  })
  expect(parseLinePlan(JSON.parse(JSON.stringify(plan.value)))).toEqual(plan)
})

test.each([
  [{ from: 2, to: 4 }, 'The part of the song, line 2 to line 4, is not lines of the lyrics (1 to 3).'],
  [{ to: 1, lines: [line(1)] }, 'The clip would be 4.6 s; it must be at least 5 s. Take more lines.'],
  [{ lines: [line(1)] }, 'Line 2 is in the part but the plan sets no motion for it.'],
  [{ lines: [line(1), line(2), line(2)] }, 'Line 2 is set more than once.'],
  [
    { lines: [line(1), line(2), line('3')] },
    'The plan sets line "3", which is not in the part (lines 1 to 2).',
  ],
  [
    { lines: [line(1, { motion: 'toString' }), line(2)] },
    'Line 1 has the motion "toString", which is not one of rise, slam, type, sweep, fade.',
  ],
  [
    { lines: [line(1, { emphasis: ['her'] }), line(2)] },
    'Line 1 stresses "her", which is not a word of the line.',
  ],
  [{ lines: [line(1), line(2, { emphasis: ['stay by my side'] })] }, 'Line 2 stresses 4 words; at most 3.'],
  [{ hashtags: ['two words'] }, 'The hashtag "two words" is empty or has a space in it.'],
  [{ caption: 'a'.repeat(2201) }, 'The caption is 2201 characters; at most 2200.'],
  [{ accent: 'constructor' }, 'The accent "constructor" is not one of white, gold, coral, mint, sky.'],
])('%j is refused', (changes, problem) => {
  expect(problemsOf(changes)).toEqual([problem])
})

test('a part that was taken, not offered, or not covered by the footage is refused', () => {
  expect(
    problemsOf({}, { used: [{ from: 2, to: 3 }], offered: [{ from: 1, to: 3 }], footageSeconds: 18 }),
  ).toEqual([
    'The part (lines 1 to 2) is sung until 19 s, after the performance video ends at 18 s. Take lines sung before it ends.',
    'The part (lines 1 to 2) overlaps a part already made (lines 2 to 3). Take another part of the song.',
  ])
  expect(problemsOf({}, { offered: [{ from: 1, to: 3 }] })).toEqual([
    'The part (lines 1 to 2) is not one of the parts you may take. Take one of them as it is listed (for example lines 1 to 3).',
  ])
})

test('damaged plans are refused', () => {
  const plan = readLinePlan(answer, timings, rules)
  const file = plan.ok ? plan.value : undefined
  const lines = file?.lines ?? []
  expect(parseLinePlan({ ...file, seconds: 10.602 })).toMatchObject({ ok: true })
  expect(parseLinePlan({ ...file, seconds: 10.603 })).toMatchObject({ ok: false })
  expect(
    parseLinePlan({
      ...file,
      title: 5,
      captions: 'x',
      lines: [lines[1], lines[0], { ...lines[0], words: [] }],
    }),
  ).toEqual({
    ok: false,
    problems: [
      'The line plan has no title, caption and hashtags.',
      "The line plan's captions: The Post's captions are not a caption for each platform.",
      'Line 2 of the plan has a word that is not { word, start, end } inside the clip, in order.',
      'Line 3 of the plan is not { n, text, motion, zone, emphasis, start, end, words }.',
    ],
  })
})
