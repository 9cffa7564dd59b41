/*
 * Pins down both directions of the strict form: a schema is rewritten so that optional properties
 * may be null, and an answer to it loses those nulls again. The two tests belong together, since a
 * null added by the first function has to be told apart by the second from a null that the step's
 * own schema allows.
 */
import { expect, test } from 'vitest'
import { strictSchema, withoutNullOptionals } from './strict-schema.ts'

const text = { type: 'string' }
const orNull = { type: ['string', 'null'] }

test('the strict form requires every property, and lets the optional ones be null', () => {
  // Only title is required, so the other properties have to gain a null, each in the way its own
  // node permits.
  const strict = strictSchema({
    $schema: 'x',
    type: 'object',
    required: ['title'],
    properties: {
      title: { type: 'string', minLength: 1, description: 'd' },
      note: text,
      mood: { type: 'string', enum: ['a', 'b'] },
      always: { type: 'string', const: 'x' },
      maybe: orNull,
      free: { type: 'object', additionalProperties: text },
      list: { type: 'array', maxItems: 2, items: { anyOf: [{ type: 'object', properties: { a: text } }] } },
    },
  })
  // A plain type becomes a pair and an enum also gains null, while a const, an object or an array
  // is wrapped in anyOf. The node maybe already allows null and stays as it is.
  const properties = {
    title: { type: 'string', description: 'd' },
    note: orNull,
    mood: { type: ['string', 'null'], enum: ['a', 'b', null] },
    always: { anyOf: [{ type: 'string', const: 'x' }, { type: 'null' }] },
    maybe: orNull,
    free: {
      anyOf: [
        { type: 'object', properties: {}, required: [], additionalProperties: false },
        { type: 'null' },
      ],
    },
    list: {
      anyOf: [
        {
          type: 'array',
          maxItems: 2,
          items: {
            anyOf: [
              { type: 'object', properties: { a: orNull }, required: ['a'], additionalProperties: false },
            ],
          },
        },
        { type: 'null' },
      ],
    },
  }
  expect(strict).toEqual({
    type: 'object',
    properties,
    required: Object.keys(properties),
    additionalProperties: false,
  })
})

test('the nulls of optional properties are taken out of an answer, and no others', () => {
  const shape = { type: 'object', required: ['b'], properties: { a: text, b: text } }
  // Each name stands for one case: title is required, note is optional, maybe allows null by
  // itself, and other, which is only in the answer, has no node.
  const schema = {
    type: 'object',
    required: ['title'],
    properties: {
      title: text,
      note: text,
      maybe: orNull,
      list: { type: 'array', items: { anyOf: [text, shape] } },
    },
  }
  // In the last list item b is required but null, so neither branch fits and the item comes back
  // untouched, with its null a. In the item before it the object branch fits once a is dropped.
  expect(
    withoutNullOptionals(
      {
        title: null,
        note: null,
        maybe: null,
        other: null,
        list: ['x', { a: null, b: 'b' }, { a: null, b: null }],
      },
      schema,
    ),
  ).toEqual({ title: null, maybe: null, other: null, list: ['x', { b: 'b' }, { a: null, b: null }] })
})
