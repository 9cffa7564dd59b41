import { expect, test } from 'vitest'
import type { HeardWord } from '../../timings/word-timings.ts'
import type { TalkingPlan } from './talking.ts'
import { editTalkingPlan, isTalkingEditNote, readTalkingEditNotes, talkingEditsOf } from './talking-edits.ts'
import { readTalkingKept, talkingKept } from './talking-kept.ts'
import { readSnapRequest } from './talking-snap.ts'

/** Words of half a second, each right after the one before. */
function speech(count: number): readonly HeardWord[] {
  return Array.from({ length: count }, (_, n) => ({ word: `w${n}`, start: n / 2, end: (n + 1) / 2 }))
}

const plan: TalkingPlan = {
  keep: { from: 5, to: 74 },
  cut: [
    { from: 10, to: 15, why: 'repeat' },
    { from: 23, to: 25, why: 'filler' },
  ],
  key: [20, 30],
  topics: [{ word: 30, icon: 'fire', what: 'Fire' }],
  hook: 'Look',
  more: [{ from: 80, to: 139 }],
}

test('what was kept is told line by line, and reads back', () => {
  const words = speech(140).map((word, n) => (n === 7 ? { ...word, word: 'Yes.”' } : word))
  const kept = talkingKept(words, plan, [])
  expect(kept).toMatchObject({ shortest: 20, longest: 60, seconds: 30.8 })
  expect(kept.lines.map(({ from, to, cut, at }) => [from, to, cut ?? at])).toEqual([
    [5, 7, 0],
    [8, 9, 1.5],
    [10, 15, 'repeat'],
    [16, 22, 2.65],
    [23, 25, 'filler'],
    [26, 55, 6.3],
    [56, 74, 21.3],
  ])
  expect(kept.lines[5]).toMatchObject({ picture: 'fire', seconds: 15 })
  expect(kept.more).toEqual([{ from: 80, to: 139, seconds: 30, text: 'w80 w81 w82 w83 w84 w85 w86 w87' }])
  const told = {
    ...kept,
    passedOver: { form: 'The clip {file} could not be used.', values: { file: 'a.mov' } },
  }
  expect(readTalkingKept(told)).toEqual({ ok: true, value: told })
  expect(talkingKept(speech(75), plan, []).shortest).toBe(0)
})

test("edits are read from the lines of a Redo's note", () => {
  const note = [
    'Change what Vellora kept: put back words 4 to 9 (“a b”).',
    'Change what Vellora kept: cut out words 9 to 4.',
    'Change what Vellora kept: cut out words 1 to 2nd',
    'Change what Vellora kept: cut out words 7 to 7',
  ].join('\n')
  const edits = [
    { kind: 'put_back', from: 4, to: 9 },
    { kind: 'cut_out', from: 7, to: 7 },
  ]
  expect(readTalkingEditNotes(note)).toEqual(edits)
  expect(talkingEditsOf([{}, { redo: { id: 'a', note } }])).toEqual(edits)
  expect([isTalkingEditNote(note), isTalkingEditNote(`Shorter\n${note}`)]).toEqual([true, false])
})

test('edits are made in turn, and one that cannot be made is refused alone', () => {
  const { plan: edited, refused } = editTalkingPlan(plan, speech(140), [
    { kind: 'cut_out', from: 0, to: 3 },
    { kind: 'put_back', from: 12, to: 12 },
    { kind: 'cut_out', from: 20, to: 22 },
    { kind: 'cut_out', from: 30, to: 74 },
  ])
  expect(edited).toEqual({ ...plan, cut: [{ from: 20, to: 25, why: 'not_needed' }], key: [30] })
  expect(refused.map(({ edit, problems }) => [edit.from, problems[0]])).toEqual([
    [0, 'The words are not in the kept part.'],
    [30, expect.stringMatching(/^The kept part is 9\.7 seconds once cut; it must be 20 to 60\./)],
  ])
})

test('a cut that leaves too few words for the key words drops the last of them', () => {
  const short = { ...plan, keep: { from: 0, to: 8 }, cut: [], key: [0, 1, 2], topics: [], more: [] }
  const { plan: edited, refused } = editTalkingPlan(short, speech(9), [{ kind: 'cut_out', from: 6, to: 8 }])
  expect([edited.key, refused]).toEqual([[0, 1], []])
})

test.each([
  [{ version: 0 }, 'needs the number of the Version that was looked at'],
  [{ parts: Array.from({ length: 5 }, (_, n) => ({ from: n, to: n })) }, 'needs 1 to 4 parts'],
  [{ parts: [{ from: 2, to: 1 }] }, 'needs each part to be a stretch of words, from one to a later one'],
  [
    {
      parts: [
        { from: 1, to: 2 },
        { from: 1, to: 2 },
      ],
    },
    'needs each part once',
  ],
])('Snap into reels with %j %s', (broken, why) => {
  const request = { postId: 'a', version: 1, parts: [{ from: 1, to: 2 }] }
  expect(readSnapRequest({ ...request, more: 1 })).toEqual({ ok: true, value: request })
  expect(readSnapRequest({ ...request, ...broken })).toEqual({
    ok: false,
    problems: [`Snap into reels ${why}.`],
  })
})
