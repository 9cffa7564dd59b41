/*
 * Checks how kept Lessons act on a Post's report and on the look's prompt. The first tests run
 * `withCheckedLessonProblems` on a small report with one Check, number 3, and see whether a noted
 * fault turns into a problem. The last one follows four Lessons for the look through the points
 * and the prompt note.
 */
import { expect, test } from 'vitest'
import type { ChecksReport } from '../checks/checks.ts'
import { withCheckedLessonProblems, withCheckedLessons, withKnownLessons } from './checked-lessons.ts'
import type { Lesson } from './lessons.ts'

function lesson(more: Partial<Lesson>): Lesson {
  const kept = {
    id: 'l',
    key: 'k',
    origin: 'live_fix',
    whose: 'vellora',
    at: '2026-01-01T00:00:00Z',
  } as const
  return { ...kept, text: 'Keep captions up.', checked: true, ...more }
}

const LOW = 'The captions are 3 px too low.'
/**
 * The key holds Check 3, the step and the words of `LOW` without its number, so "3 px" and "9 px"
 * count as the same fault.
 */
const BY_CODE = lesson({ checkedBy: 'code', fault: 'live 3 layout the-captions-are-px-too-low', he: 'למעלה' })

function report(notes: readonly string[], problem?: string): ChecksReport {
  const problems = problem === undefined ? [] : [{ step: 'layout', problem, fix: 'Up.' }]
  return { passed: false, checks: [{ check: 3, name: 'Sound', passed: false, problems, notes }] }
}

test('a fault that a Lesson holds off fails the Check that only noted it', () => {
  const { checks, passed } = withCheckedLessonProblems(report([LOW, 'Fine.']), {
    lessons: [BY_CODE],
    free: [],
  })
  // The matching note moves into `problems` with its wording unchanged, the step comes from the
  // fault's key, and "Fine." stays a note.
  expect([passed, checks[0]?.notes, checks[0]?.problems]).toEqual([
    false,
    ['Fine.'],
    [
      {
        step: 'layout',
        problem: LOW,
        fix: 'Make this Post so that it holds, as its Lesson says: Keep captions up.',
        he: { problem: 'למעלה' },
      },
    ],
  ])
})

test.each([
  ['a fault that is a problem already', [BY_CODE], report([LOW], 'The captions are 9 px too low.'), []],
  ['a Lesson that the look judges', [lesson({ checkedBy: 'look' })], report([LOW]), []],
  [
    "a fault of the look's points",
    [lesson({ checkedBy: 'code', fault: 'live 3 layout words' })],
    report([LOW]),
    [],
  ],
  ['what was found under another Check', [BY_CODE], report([]), [{ check: 1, sentence: LOW }]],
])('%s adds nothing', (_, lessons, given, free) => {
  // `toBe` and not `toEqual`: with nothing to add, the very same report object must come back, not
  // an equal copy.
  expect(withCheckedLessonProblems(given, { lessons, free })).toBe(given)
})

test('the look judges three Lessons at most', () => {
  const lessons = ['A', 'B', 'C', 'D'].map(text => lesson({ text, checkedBy: 'look' }))
  const { picture } = withCheckedLessons({ picture: new Map([['V1', 'Sharp.']]) }, lessons)
  expect([...picture.keys()]).toEqual(['V1', 'K1', 'K2', 'K3'])
  expect(picture.get('K3')).toContain('"C" Judge whether this Post keeps to it.')
  // It only hears of the others, also of those that nobody wants checked.
  const known = withKnownLessons('Look.', [...lessons, lesson({ text: 'E', checked: false })])
  // `.` doesn't match a line break, so the list must start with D right after the lead and end
  // with E: A, B and C are points already.
  expect(known).toMatch(/fail nothing .*\n- Vellora fixed before: D\n- Vellora fixed before: E$/)
})
