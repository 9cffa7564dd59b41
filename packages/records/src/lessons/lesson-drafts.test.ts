/*
 * Checks which drafts a finished Build leaves behind, and when a typed Lesson is accepted. The
 * Build has one repair and four asked changes, chosen so that some of the changes must fall away.
 */
import { expect, test } from 'vitest'
import { readBuildRecord } from '../builds/build-folder.ts'
import { addedLesson, lessonsOfBuild } from './lesson-drafts.ts'

const AT = '2025-03-01T12:00:00Z'

test('a Build leaves a Lesson for each fault and change, each thing once', () => {
  const finding = { check: 5, problem: 'Letters too small', he: { problem: 'אותיות קטנות' } }
  const repair = { round: 1, finding, way: 'agent', action: 'rewrote', step: 'cut', cost: { free: true } }
  const record = readBuildRecord({
    build: 1,
    costOk: { price: [], at: AT },
    tries: [{ n: 1, folder: 'tries/1', mustFix: 1, repaired: [repair] }],
    outcome: {
      kind: 'passed',
      winner: 2,
      folder: 'tries/2',
      full: 'not_needed',
      stillWrong: [],
      offered: [],
      aiSteps: 2,
    },
  })
  const changes = [
    'Slower cuts',
    'The Member picked the take "Up close": Closer.',
    'letters too small!',
    'Warm colours',
  ]
  // "letters too small!" has the same words as the repair, and fixes come first, so the repair's
  // draft wins. The sentence about a picked take is no Lesson. Keys count places in the list as
  // given, so "Warm colours" stays change 4 though two before it are dropped.
  expect(record.ok && lessonsOfBuild(record.value, changes)).toEqual([
    {
      key: `build ${AT} fix 1`,
      text: 'Letters too small',
      he: 'אותיות קטנות',
      origin: 'build_fix',
      fault: 'live 5 cut letters-too-small',
    },
    { key: `build ${AT} change 1`, text: 'Slower cuts', origin: 'asked' },
    { key: `build ${AT} change 4`, text: 'Warm colours', origin: 'asked' },
  ])
})

test('an added Lesson needs words, since all texts without any share one key', () => {
  expect(addedLesson(' big\nletters ')).toMatchObject({ text: 'Big letters', origin: 'added' })
  expect(addedLesson('!!!')).toBeUndefined()
})
