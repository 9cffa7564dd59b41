import { expect, test } from 'vitest'
import { readChosenAssets } from './chosen-assets.ts'
import { readStepSize, stepResultIsSaved, stepSizeBasis } from './step-size.ts'

const FOX = { id: 'fox', name: 'Fox' }

test.each([
  [Array.from({ length: 21 }, () => null), ['A step chose 21 Assets, and at most 20 are kept.']],
  [
    [FOX, { id: 'fox', name: ' ' }, null, { id: '../x', name: 'a'.repeat(201) }],
    [
      'Chosen Asset 2 is the Asset fox again.',
      'Chosen Asset 2 has no name.',
      'Chosen Asset 3 is not an object with an id and a name.',
      'Chosen Asset 4 has no id that an Asset has.',
      'Chosen Asset 4 has a name of more than 200 characters.',
    ],
  ],
])('%# chosen Assets are refused with all that is wrong', (value, problems) => {
  expect(readChosenAssets(value)).toEqual({ ok: false, problems })
})

test('a size that is wrong in both its fields says so', () => {
  expect(readStepSize({ unit: 'seconds', count: 1.5 })).toMatchObject({ problems: { length: 2 } })
  expect(readStepSize({ unit: 'frames', count: 2 ** 53 }).ok).toBe(false)
})

test.each([
  ['ai', 'write', { unit: 'characters', of: 'output' }, true],
  ['check', 'checks', { unit: 'bytes', of: 'inputs' }, true],
  ['built_in', 'upload_pictures', { unit: 'bytes', of: 'inputs' }, false],
  ['built_in', 'render', { unit: 'bytes', of: 'output' }, true],
])('a step of kind %s that does %s is measured by %j', (kind, action, basis, isSaved) => {
  const step = { kind, settings: { action } }
  expect(stepSizeBasis(step)).toEqual(basis)
  expect(stepResultIsSaved(step)).toBe(isSaved)
})
