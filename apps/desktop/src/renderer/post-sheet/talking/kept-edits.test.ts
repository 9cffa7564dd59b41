import { readTalkingEditNotes } from '@vellora/records/footage/talking/talking-edits.ts'
import type { KeptLine, KeptRecord } from '@vellora/records/footage/talking/talking-kept.ts'
import { expect, test } from 'vitest'
import { cutRefusal, editOf, keptAfter, keptEditNote, turnedLines } from './kept-edits.ts'

const FIRST: KeptLine = { from: 1, to: 5, text: 'a', seconds: 2 }
const SECOND: KeptLine = { from: 6, to: 9, text: 'b', seconds: 19 }
const CUT: KeptLine = { from: 10, to: 12, text: 'c', seconds: 3, cut: 'filler' }
const KEPT: KeptRecord = { lines: [FIRST, SECOND, CUT], seconds: 21, shortest: 20, longest: 60, more: [] }

test.each<[Partial<KeptRecord>, KeptLine, string | null]>([
  [{ seconds: 58 }, CUT, 'Putting this back would make the Post longer than 60 s.'],
  [{ seconds: 57 }, CUT, null],
  [{}, FIRST, 'Cutting this would make the Post shorter than 20 s.'],
  [{ lines: [FIRST, CUT], shortest: 0 }, FIRST, 'This is all that is left of the Post.'],
])('a change keeps the Post within its lengths, case %#', (kept, line, refusal) => {
  expect(cutRefusal({ ...KEPT, ...kept }, line)).toBe(refusal)
})

test('a line put back makes room to cut another', () => {
  expect(cutRefusal(keptAfter(KEPT, [CUT]), FIRST)).toBeNull()
})

test('the making reads the changes back from the note', () => {
  expect(readTalkingEditNotes(keptEditNote([CUT, FIRST]))).toEqual([
    { kind: 'put_back', from: 10, to: 12 },
    { kind: 'cut_out', from: 1, to: 5 },
  ])
})

test('a change stands only while its line can still be changed so', () => {
  const edits = [CUT, FIRST].map(editOf)
  expect(turnedLines(KEPT, edits)).toEqual([FIRST, CUT])
  const madeAgain = { ...KEPT, lines: [{ ...FIRST, cut: 'not_needed' }, SECOND, CUT] } as const
  expect(turnedLines(madeAgain, edits)).toEqual([CUT])
})
