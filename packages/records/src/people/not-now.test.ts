import { expect, test } from 'vitest'
import { notNowOf, parseNotNow, withNotNow } from './not-now.ts'

const ids = Array.from({ length: 150 }, (_, place) => `addon-${place}`)

test('a stored record keeps what is sound of it', () => {
  const stored = {
    page: [...ids, 'addon-149', 7],
    other: ['wan', 'flux', 'wan'],
    empty: [''],
    '': ['wan'],
    bad: 'wan',
  }
  expect(parseNotNow(stored)).toEqual({ page: ids.slice(50), other: ['wan', 'flux'] })
  expect(parseNotNow([['wan']])).toEqual({})
})

test('an answer is added once, and the oldest gives way to it', () => {
  const record = { page: ids.slice(0, 100) }
  expect(withNotNow(record, 'page', 'addon-3')).toBe(record)
  expect(withNotNow(record, 'page', 'a'.repeat(101))).toBe(record)
  expect(notNowOf(withNotNow(record, 'page', 'wan'), 'page')).toEqual([...ids.slice(1, 100), 'wan'])
})

test('an id that every object has by nature is an id like any other', () => {
  const record = withNotNow({}, '__proto__', 'wan')
  expect([notNowOf({}, 'constructor'), notNowOf(record, '__proto__')]).toEqual([[], ['wan']])
  expect(parseNotNow(JSON.parse(JSON.stringify(record)))).toEqual(record)
})
