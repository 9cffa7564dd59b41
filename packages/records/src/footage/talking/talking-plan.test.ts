/*
 * Checks the way from an AI's answer to a cut Post: how the timeline drops silence and cuts, how a
 * plan is read or refused, and what the prompt says. Most clips come from speech, whose words last
 * half a second, so expected times can be worked out from word numbers. Refused plans are compared
 * with their full list of sentences, because those go back to the AI and their wording and order
 * matter.
 */
import { expect, test } from 'vitest'
import type { HeardWord } from '../../timings/word-timings.ts'
import type { PlanCut } from './talking.ts'
import { readTalkingPlan } from './talking-plan.ts'
import { talkingPlanPrompt, talkingPlanSchemaNow } from './talking-plan-prompt.ts'
import { talkingSpelled, talkingTimeline, talkingVoiceStarts } from './talking-timeline.ts'

/** Words of half a second, each right after the one before. */
function speech(count: number): readonly HeardWord[] {
  // Halves are exact in floating point, so sums of them need no rounding: 40 words last 20 seconds
  // and 200 last 100.
  return Array.from({ length: count }, (_, n) => ({ word: `w${n}`, start: n / 2, end: (n + 1) / 2 }))
}

/**
 * Fits speech(40) as it stands, so a test can spread it and break a single field. It has no
 * spelling, which the reader takes as no fixes.
 */
const plan = { keep: { from: 0, to: 39 }, cut: [], key: [1], topics: [], hook: 'Look', more: [] }

function cut(from: number, to: number): PlanCut {
  return { from, to, why: 'filler' }
}

test('a long silence and a cut become a breath', () => {
  const words = [
    { word: 'a', start: 0.2, end: 0.7 },
    { word: 'b', start: 1.1, end: 1.5 },
    { word: 'um', start: 1.5, end: 4 },
    { word: 'c', start: 4, end: 5 },
    { word: 'd', start: 6, end: 6.5 },
  ]
  const keep = { from: 0, to: 4 }
  // The 0.4 s between a and b stays, while the cut and the 1 s before d each shrink to 0.15 s. So
  // c starts at 1.3 + 0.15 = 1.45, d at 2.45 + 0.15 = 2.6, and the whole is 1.3 + 1 + 0.5 + 0.3 =
  // 3.1 s. Words keep their number from the clip, which is why 2 is skipped.
  expect(talkingTimeline(words, { keep, cut: [cut(2, 2)] })).toEqual({
    pieces: [
      { from: 0.2, to: 1.5 },
      { from: 4, to: 5 },
      { from: 6, to: 6.5 },
    ],
    words: [
      { n: 0, word: 'a', start: 0, end: 0.5 },
      { n: 1, word: 'b', start: 0.9, end: 1.3 },
      { n: 3, word: 'c', start: 1.45, end: 2.45, breath: true },
      { n: 4, word: 'd', start: 2.6, end: 3.1, breath: true },
    ],
    seconds: 3.1,
  })
})

test.each([
  ['0.3 s of silence in a gap stay', [{ from: 1.2, to: 1.5 }], [{ from: 0, to: 3 }], 3],
  [
    '0.7 s of silence in a gap become a breath',
    [{ from: 1.2, to: 1.9 }],
    [
      { from: 0, to: 1.2 },
      { from: 1.9, to: 3 },
    ],
    2.45,
  ],
  [
    'the sound after the last word dies away',
    [{ from: 3.4, to: Number.POSITIVE_INFINITY }],
    [{ from: 0, to: 3.4 }],
    3.4,
  ],
  ['but not for longer than a second', [{ from: 4.1, to: 9 }], [{ from: 0, to: 3 }], 3],
])('%s', (_, quiet, pieces, seconds) => {
  const words = [
    { word: 'a', start: 0, end: 1 },
    { word: 'b', start: 2, end: 3 },
  ]
  // The gap between the words is 1 s in each row, so the measured silence decides and not the gap.
  // With silence from 1.2 to 1.9 the Post lasts 1.2 + 0.15 + 1.1 = 2.45 s. In the last row the
  // sound would run 1.1 s past the last word, so the piece ends with the word at 3.
  const timeline = talkingTimeline(words, { keep: { from: 0, to: 1 }, cut: [] }, quiet)
  expect(timeline).toMatchObject({ pieces, seconds })
})

test('words start where they are heard, and are spelled right', () => {
  const quiet = [
    { from: 0, to: 0.3 },
    { from: 0.9, to: 0.99 },
  ]
  const heard = talkingVoiceStarts(speech(3), quiet)
  // Word 0 starts inside the first silence and moves to its end. The second silence lies within
  // word 1 and ends just before word 2, so neither of them moves.
  expect(heard.map(({ start }) => start)).toEqual([0.3, 0.5, 1])
  expect(talkingSpelled(heard, { spelling: [{ word: 1, text: 'x' }] }).map(({ word }) => word)).toEqual([
    'w0',
    'x',
    'w2',
  ])
})

test('a plan is given back in order, without what comes too early or too soon', () => {
  const topic = (word: number) => ({ word, icon: 'fire', what: ' Fire ' })
  // Each field holds something to tidy: an extra field in keep, cuts out of order, spaces around
  // texts, caption codes and a second fix for the same word.
  const answer = {
    keep: { from: 0, to: 119, more: 1 },
    cut: [cut(40, 41), cut(10, 11)],
    key: [5, 2],
    topics: [topic(30), topic(2), topic(4), topic(13), topic(14)],
    hook: ' Look here ',
    more: [{ from: 120, to: 180 }],
    spelling: [
      { word: 10, text: '{\\b1}Noa\nB' },
      { word: 10, text: 'Noah' },
    ],
  }
  // The cut of words 10 and 11 takes 1 s and leaves a breath of 0.15 s, so later words start 0.85
  // s earlier. The topics then start at 1.0, 2.0, 5.65, 6.15 and 14.15 s. The first is too early
  // and the one at 5.65 follows too soon after 2.0, which leaves words 4, 14 and 30. Key words
  // stay in the order given.
  expect(readTalkingPlan(answer, speech(200))).toEqual({
    ok: true,
    value: {
      keep: { from: 0, to: 119 },
      cut: [cut(10, 11), cut(40, 41)],
      key: [5, 2],
      topics: [
        { word: 4, icon: 'fire', what: 'Fire' },
        { word: 14, icon: 'fire', what: 'Fire' },
        { word: 30, icon: 'fire', what: 'Fire' },
      ],
      hook: 'Look here',
      more: [{ from: 120, to: 180 }],
      spelling: [{ word: 10, text: 'b1Noa B' }],
    },
  })
})

// The row with keep up to word 40 also empties key: without a readable keep there are no kept
// words, and key word 1 would add a sentence of its own. In the row that cuts words 1 to 37, three
// words are left, so one key word is allowed and the two accepted ones are too many.
test.each<[object, readonly string[]]>([
  [
    { keep: { from: 1, to: 39 } },
    ['The clip is 60 seconds or shorter, so keep must be all of it, from word 0 to word 39.'],
  ],
  [
    { keep: { from: 0, to: 40 }, key: [] },
    [
      'keep is not a from and to word of the clip.',
      'The clip is 60 seconds or shorter, so keep must be all of it, from word 0 to word 39.',
    ],
  ],
  [
    { cut: [cut(3, 2), { from: 5, to: 6 }] },
    ['cut 1 starts after it ends.', 'cut 2 has no reason: why must be one of repeat, filler, not_needed.'],
  ],
  [{ cut: [cut(3, 5), cut(5, 6)] }, ['Two cuts overlap.']],
  [{ cut: [cut(0, 39)], key: [] }, ['The cuts leave no words.']],
  [
    { cut: [cut(1, 37)], key: [0, 0, 1, 38] },
    [
      'Key word 0 is named twice.',
      'Key word 1 is not a kept word.',
      'There are 2 key words; at most 1 (one for every 3 kept words).',
    ],
  ],
  [
    { topics: [{ word: 3, icon: 'constructor', what: 'x' }, { word: 3, icon: 'fire', what: ' ' }, 1] },
    [
      'Topic 1\'s icon "constructor" is not one of the 3D icons.',
      'Topic 2 must say what it shows in 1 to 60 letters.',
      'Topic 3 is not on a kept word.',
    ],
  ],
  [
    { hook: 'one two three four five six seven eight nine', more: null },
    ['The hook must be 1 to 8 words.', 'more is not a list.'],
  ],
  [
    {
      more: [
        { from: 0, to: 39 },
        { from: 0, to: 9 },
      ],
    },
    ['Other part 1 overlaps another part.', 'Other part 2 is 5.0 seconds; it must be 20 to 60.'],
  ],
  [
    {
      spelling: [
        { word: 40, text: 'x' },
        { word: 1, text: 'a b c d' },
        { word: 1, text: '{}' },
      ],
    },
    [
      'Spelling fix 1 is not on a word of the clip.',
      "Spelling fix 2 must be the word's right spelling, at most 3 words.",
      "Spelling fix 3 must be the word's right spelling, at most 3 words.",
    ],
  ],
])('of a clip of 20 seconds, %j is refused', (broken, problems) => {
  expect(readTalkingPlan({ ...plan, ...broken }, speech(40))).toEqual({ ok: false, problems })
})

// The advice aims at 25 or 55 seconds, 5 inside the limits. In the second row 21 s lose 2 s and
// gain a breath, which makes 19.15; word 53 is the first to bring it to 25, with 27 - 1.85 =
// 25.15. In the third row the clip has no later words, so the advice is to start earlier.
test.each([
  [
    0,
    38,
    [],
    'The kept part is 19.5 seconds once cut; it must be 20 to 60. Keep to word 49 (about 25 s once cut), or cut less.',
  ],
  [
    0,
    41,
    [cut(1, 4)],
    'The kept part is 19.1 seconds once cut; it must be 20 to 60. Your cuts take 1.9 s of it. Keep to word 53 (about 25 s once cut), or cut less.',
  ],
  [
    180,
    199,
    [],
    'The kept part is 10.0 seconds once cut; it must be 20 to 60. Start the kept part earlier, or cut less.',
  ],
  [
    0,
    130,
    [],
    'The kept part is 65.5 seconds once cut; it must be 20 to 60. End the kept part at word 109 (about 55 s once cut), on a finished thought.',
  ],
])('of a longer clip, words %i to %i are kept with advice', (from, to, cuts, problem) => {
  // The plan's key word 1 is outside the kept part in one row and cut in another, so key is
  // emptied to leave the length as the only problem.
  const answer = { ...plan, keep: { from, to }, cut: cuts, key: [] }
  expect(readTalkingPlan(answer, speech(200))).toEqual({ ok: false, problems: [problem] })
})

test('without words there is no plan', () => {
  expect(readTalkingPlan(plan, [])).toEqual({ ok: false, problems: ['Nobody speaks in the clip.'] })
})

test("an older Recipe's schema loses its zooms and gains spelling fixes", () => {
  const now = talkingPlanSchemaNow({
    type: 'object',
    properties: { keep: {}, zooms: {} },
    required: ['zooms', 'keep'],
  })
  expect(now).toMatchObject({ properties: { keep: {}, spelling: {} }, required: ['keep', 'spelling'] })
  // toMatchObject lets extra properties pass, so the missing zooms need a check of their own.
  expect(now).not.toHaveProperty('properties.zooms')
  expect(talkingPlanSchemaNow(now)).toBe(now)
})

test('the prompt names the part of the clip that a Post is made from, and what was wrong before', () => {
  const prompt = talkingPlanPrompt(speech(200), ['Two cuts overlap.'], { from: 20, to: 80 })
  expect(prompt).toContain('exactly {"from":20,"to":80}, from word 20 to word 80')
  expect(prompt).toContain('\n\nYour last plan could not be used: Two cuts overlap. Write it again')
  expect(prompt).toMatch(/\n\nThe words:\n0 w0 \(0\.0\)\n1 w1 \(0\.5\)\n/)
})
