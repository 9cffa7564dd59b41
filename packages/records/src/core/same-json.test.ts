import { expect, test } from 'vitest'
import { sameJson } from './same-json.ts'

test('lists are the same in one order only, objects in any', () => {
  expect(sameJson({ a: [1, { b: null }], c: 2 }, { c: 2, a: [1, { b: null }] })).toBe(true)
  expect(sameJson([1, 2], [2, 1])).toBe(false)
  expect(sameJson({ a: undefined }, { b: undefined })).toBe(false)
  expect(sameJson([], {})).toBe(false)
})
