import { expect, test } from 'vitest'
import { faultKey, faultMatches, faultParts } from './fault-key.ts'
import { lessonEditProblemWords } from './lesson-refusals.ts'
import { lessonsSayTheSame, lessonText, lessonWordsKey, sameWords } from './lesson-text.ts'
import { type Lesson, lessonsNote, readLessons, withLessons } from './lessons.ts'

const LESSON: Lesson = {
  id: 'a',
  key: 'added 1',
  text: 'Big letters',
  origin: 'added',
  whose: 'member',
  at: '2025-03-01T12:00:00Z',
  checked: false,
}

test('a stored key stays what it is, whatever the case and punctuation', () => {
  expect(lessonWordsKey('note', '!!!')).toBe('note 0bdcb81aee8d83')
  expect(lessonWordsKey('note', ' ABC! ')).toBe('note 11f9f91ac18c8d')
})

test.each([
  ['Caf\u00E9 au lait', 'cafe-au-lait', true, false],
  ['!!!', '???', false, true],
  ['!!!', '!!!', true, true],
])('%s and %s', (one, other, sayTheSame, haveTheSameWords) => {
  expect(lessonsSayTheSame(one, other)).toBe(sayTheSame)
  expect(sameWords(one, other)).toBe(haveTheSameWords)
})

test('a Lesson is one line without direction marks', () => {
  expect(lessonText('Big\u2028letters\u202E\r\n, always')).toBe('Big letters , always')
})

test('a fault is known again whatever its numbers', () => {
  const fault = { check: 2, step: 'post_checks', problem: 'The caption is 2 s late.' }
  const key = faultKey(fault)
  expect(key).toBe('live 2 post_checks the-caption-is-s-late')
  const parts = faultParts(key) ?? { check: 0, step: '' }
  expect(faultMatches(parts, { check: 2, problem: 'The caption is 3.5 s late on 12 words.' })).toBe(true)
  expect(faultMatches(parts, { check: 2, problem: 'The caption is 3 s later.' })).toBe(false)
  expect(faultMatches(parts, { ...fault, check: 3 })).toBe(false)
  expect(faultParts(faultKey({ ...fault, point: 'words' }))).toEqual({
    check: 2,
    step: 'post_checks',
    point: 'words',
  })
})

test('the AI is told the Lessons of the Member last', () => {
  const kept: Lesson = { ...LESSON, text: 'Dark shots', origin: 'worth_knowing' }
  const fixed: Lesson = { ...LESSON, text: 'Late captions', origin: 'build_fix', whose: 'vellora' }
  expect(
    lessonsNote([LESSON, kept, fixed, { ...LESSON, text: '\n' }])
      ?.split('\n')
      .slice(1),
  ).toEqual([
    '- Vellora fixed before: Late captions',
    '- The Member asked: Big letters',
    '- The Member does not want this from now on: Dark shots',
  ])
  expect(withLessons('Write.', [{ ...LESSON, text: ' ' }])).toBe('Write.')
})

test('a Lesson that does not read is passed over, and so is what only checked ones have', () => {
  const { at } = LESSON
  const more = { checkedBy: 'code', checkedAt: at, switchedBy: 'member', he: '' }
  const lessons = [{ ...LESSON, ...more }, { ...LESSON, origin: 'odd' }, null]
  expect(readLessons({ lessons })).toEqual([{ ...LESSON, switchedBy: 'member' }])
  expect(readLessons({})).toBeUndefined()
})

test('a full list is told by what was being done', () => {
  expect(lessonEditProblemWords('full', 'add')).toMatch(/already has 20/)
  expect(lessonEditProblemWords('full', 'restore')).toMatch(/cannot come back/)
  expect(lessonEditProblemWords('constructor', 'add')).toBeUndefined()
})
