import { expect, test } from 'vitest'
import { isNumber, isText } from './parsed.ts'
import {
  by,
  ifAbsent,
  ifGiven,
  listOf,
  matching,
  needs,
  nullIfAbsent,
  oneOf,
  onlyIf,
  optional,
  orElse,
  orNull,
  readerOf,
  resultReaderFor,
  resultReaderOf,
  stringUpTo,
  textUpTo,
  wholeBetween,
  wholeListOf,
  within,
} from './shape.ts'

const readPoint = readerOf({ x: isNumber, y: isNumber })

test('a record is read by its shape, without what the shape does not name', () => {
  const read = readerOf({
    name: textUpTo(3),
    code: matching(/^\d$/),
    sides: wholeBetween(1, 4),
    kind: oneOf(['round', 'square']),
    centre: by(readPoint),
    label: optional(isText),
    size: ifGiven(isNumber),
    parent: orNull(isText),
    publishAt: orElse(isText, null),
    turn: ifAbsent(isNumber, 0),
    link: nullIfAbsent(isText),
    path: listOf(readPoint),
    corners: wholeListOf(readPoint, 1),
    notes: wholeListOf(onlyIf(stringUpTo(3))),
  })
  const whole = {
    name: 'a',
    code: '7',
    sides: 1,
    kind: 'round',
    centre: { x: 1, y: 2 },
    parent: null,
    path: [{ x: 1, y: 2 }, { x: 1 }],
    corners: [],
    notes: ['abc', ''],
  }
  expect(read({ ...whole, label: 7, more: true })).toEqual({
    ...whole,
    publishAt: null,
    turn: 0,
    link: null,
    path: [{ x: 1, y: 2 }],
  })
  for (const broken of [
    { name: '' },
    { code: '77' },
    { sides: 5 },
    { kind: 'flat' },
    { centre: { x: 1 } },
    { parent: 1 },
    { turn: null },
    { size: 'big' },
    { corners: [{ x: 1 }] },
    {
      corners: [
        { x: 1, y: 2 },
        { x: 1, y: 2 },
      ],
    },
    { notes: ['abcd'] },
  ]) {
    expect(read({ ...whole, ...broken })).toBeUndefined()
  }
})

test('each field that can not be read says so, in the order of the shape', () => {
  const read = resultReaderOf(
    {
      name: needs(isText, 'It has no name.'),
      size: needs(isNumber, size => `${size} is no size.`),
      centre: optional(needs(by(readPoint), 'Its centre is not a point.')),
      inner: within(resultReaderOf({ colour: needs(isText, 'Its inside has no colour.') })),
      parent: needs(oneOf([null]), 'It has a parent.'),
    },
    value => `${value} is not a record.`,
  )
  const whole = { name: 'a', size: 2, inner: { colour: 'red' }, parent: null }
  expect(read(whole)).toEqual({ ok: true, value: whole })
  expect(read({ size: 'big', centre: 'left', parent: null })).toEqual({
    ok: false,
    problems: [
      'It has no name.',
      'big is no size.',
      'Its centre is not a point.',
      'Its inside has no colour.',
    ],
  })
  expect(read('x')).toEqual({ ok: false, problems: ['x is not a record.'] })
})

test('an answer is held against what was asked for', () => {
  const read = resultReaderFor((id: string) => ({ id: needs(oneOf([id]), `It is not ${id}.`) }))
  expect(read({ id: 'a' }, 'a')).toEqual({ ok: true, value: { id: 'a' } })
  expect(read({ id: 'b' }, 'a')).toEqual({ ok: false, problems: ['It is not a.'] })
})
