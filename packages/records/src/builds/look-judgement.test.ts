import { expect, test } from 'vitest'
import { type EarlierLook, judgeTheLook, readEarlierLooks } from './look-judgement.ts'

const PARTS = ['title', 'scene']
const SCENE_FIXED: EarlierLook = {
  parts: PARTS,
  failed: [{ point: 'words', part: 'scene' }],
  fixed: { parts: ['scene'], what: 'The words.' },
}
const ALL_PASSED: EarlierLook = { parts: PARTS, failed: [] }

test.each([
  [{ point: 'words' }, [], 'must-fix'],
  [{ point: 'likeness', seconds: -1 }, [], 'worth-knowing'],
  [{ point: 'none' }, [], 'worth-knowing'],
  [{}, [], 'worth-knowing'],
  [{ point: 'story', part: 'title', seconds: 1 }, [SCENE_FIXED], 'worth-knowing'],
  [{ point: 'story', part: 'scene', seconds: 1 }, [SCENE_FIXED], 'must-fix'],
  [{ point: 'broken', part: 'unknown' }, [SCENE_FIXED], 'must-fix'],
  [{ point: 'broken' }, [ALL_PASSED], 'worth-knowing'],
  [{ point: 'broken', part: 'scene' }, [ALL_PASSED, SCENE_FIXED], 'must-fix'],
])('%j after the looks %j is %s', (finding, earlier, kind) => {
  expect(
    judgeTheLook({ findings: [{ problem: 'Wrong.', ...finding }] }, PARTS, earlier).findings[0]?.kind,
  ).toBe(kind)
})

test('fails come first, always with words, and Hebrew only when it is Hebrew', () => {
  const findings = [
    { point: 'none', problem: ' Dull. ', he: { problem: 'Meshaamem' } },
    7,
    { point: 'story', seconds: 1.236, problem: '' },
  ]
  expect(judgeTheLook({ findings, summary: ' ' }, PARTS, [])).toEqual({
    passed: false,
    findings: [
      { kind: 'must-fix', point: 'story', seconds: 1.24, problem: 'The look failed the draft on story.' },
      { kind: 'worth-knowing', problem: 'Dull.' },
    ],
  })
  expect(() => judgeTheLook({}, PARTS, [])).toThrow('The look gave no list of findings.')
})

test('the first damaged earlier look is named', () => {
  expect(readEarlierLooks([SCENE_FIXED, { parts: [], failed: [{ point: 'taste' }] }, null])).toEqual({
    ok: false,
    problems: ['Earlier look 2 is not { parts, failed, fixed? }.'],
  })
})
