import { expect, test } from 'vitest'
import { checkedFields, readEach } from './parsed.ts'

test('an entry that does not read is named by its place, and a hole in the list is one', () => {
  const list: unknown[] = ['a', 1, 'b']
  list[4] = 'c'
  const read = readEach(
    list,
    entry => (typeof entry === 'string' ? entry : undefined),
    place => `no ${place}`,
  )
  expect(read).toEqual({ values: ['a', 'b', 'c'], problems: ['no 2', 'no 4'] })
})

test('a value that broke no rule is given, any other is not', () => {
  expect(checkedFields('clean', ['name', undefined])).toEqual({ ok: true, value: 'clean' })
  expect(checkedFields('clean', ['name', undefined], ['colour', 'invalid'])).toEqual({
    ok: false,
    problems: [{ field: 'colour', rule: 'invalid' }],
  })
})
