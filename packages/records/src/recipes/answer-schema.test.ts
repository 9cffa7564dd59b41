import { describe, expect, test } from 'vitest'
import { checkAgainstSchema, parseStepSchema, withFilledText } from './answer-schema.ts'

const PLATES = {
  type: 'object',
  required: ['title', 'plates'],
  additionalProperties: false,
  properties: {
    title: { type: 'string', maxLength: 5 },
    plates: {
      type: 'array',
      minItems: 1,
      items: { type: 'object', required: ['prompt'], properties: { shot: { type: 'integer', minimum: 1 } } },
    },
    mood: { enum: ['calm', null] },
    size: { anyOf: [{ type: 'number', exclusiveMaximum: 2 }, { const: { w: 1, h: 2 } }] },
  },
}

describe('a schema', () => {
  test.each<[string, unknown, readonly string[]]>([
    ['is an object', [], ['The schema is not an object.']],
    ['has an object at its root', { type: ['object'] }, ['The schema\'s root must have type "object".']],
    [
      'says everything that cannot be checked, at its place',
      {
        type: 'object',
        properties: { url: { type: 'string', format: 'uri' }, '': { type: 'text' } },
        items: [{}],
        anyOf: [{ exclusiveMinimum: true }, 'no'],
        required: [1],
        minLength: 1.5,
        constructor: 1,
      },
      [
        'schema.properties.url uses "format", which Vellora cannot check, so it cannot be used.',
        'schema.properties. has type "text", which is not string, number, integer, boolean, object, array, null or a list of them.',
        'schema.items is not a schema.',
        'schema.anyOf[0] has exclusiveMinimum true, which is not a number.',
        'schema.anyOf[1] is not a schema.',
        'schema has required that is not a list of property names.',
        'schema has minLength 1.5, which is not a count.',
        'schema uses "constructor", which Vellora cannot check, so it cannot be used.',
      ],
    ],
  ])('%s', (_, schema, problems) => {
    expect(parseStepSchema(schema)).toEqual({ ok: false, problems })
  })

  test('is given back as it is', () => {
    const read = parseStepSchema(PLATES)
    expect(read.ok && read.value).toStrictEqual(PLATES)
  })

  test('that is nested without end is refused', () => {
    let schema: object = { type: 'object' }
    for (let depth = 0; depth < 20_000; depth += 1) schema = { type: 'object', items: schema }
    expect(parseStepSchema(schema).ok).toBe(false)
  })
})

test.each<[string, unknown, readonly string[]]>([
  [
    'a fitting answer',
    { title: 'Five!', plates: [{ prompt: '', shot: 2.0 }], mood: null, size: { h: 2, w: 1 } },
    [],
  ],
  ['another type', [], ['the answer is a list, not an object.']],
  [
    'members that lack or are too many',
    JSON.parse('{"title":"","plates":[{"shot":0.5}],"__proto__":1}'),
    [
      '"plates[0]" is missing "prompt".',
      '"plates[0].shot" is a number, not an integer.',
      'the answer has "__proto__", which is not allowed.',
    ],
  ],
  [
    'values out of their bounds',
    { title: '😀😀😀', plates: [], mood: 'sad', size: 2 },
    [
      '"title" must have at most 5 characters.',
      '"plates" must have at least 1 item.',
      '"mood" is not one of ["calm",null].',
      '"size" matches none of the shapes it may take.',
    ],
  ],
])('%s: every problem is reported at its place', (_, answer, problems) => {
  expect(checkAgainstSchema(answer, PLATES)).toEqual(problems)
})

test('a name of the prototype is no member', () => {
  const schema = { type: 'object', required: ['constructor'], properties: {}, additionalProperties: false }
  expect(checkAgainstSchema({ toString: 1 }, schema)).toEqual([
    'the answer is missing "constructor".',
    'the answer has "toString", which is not allowed.',
  ])
})

test('a schema of before, which asks for hashtags, takes none', () => {
  const list = { type: 'array', minItems: 1 }
  const captions = { type: 'object', properties: { hashtags: list } }
  const read = parseStepSchema({ type: 'object', properties: { hashtags: list, lines: list, captions } })
  if (!read.ok) throw new Error(read.problems.join(' '))
  const answer = { hashtags: [], captions: { hashtags: [] }, lines: [] }
  expect(checkAgainstSchema(answer, read.value)).toEqual(['"lines" must have at least 1 item.'])
})

test('only required free text has to be filled', () => {
  const text = { type: 'string' }
  const schema = {
    type: 'object',
    required: ['title', 'long', 'kind', 'maybe', 'list'],
    properties: {
      title: text,
      note: text,
      long: { type: 'string', minLength: 5 },
      kind: { type: 'string', enum: ['', 'a'] },
      maybe: { type: ['string', 'null'] },
      list: { type: 'array', items: { type: 'object', required: ['name'], properties: { name: text } } },
    },
  }
  expect(withFilledText(schema)).toEqual({
    ...schema,
    properties: {
      ...schema.properties,
      title: { type: 'string', minLength: 1 },
      list: {
        type: 'array',
        items: {
          type: 'object',
          required: ['name'],
          properties: { name: { type: 'string', minLength: 1 } },
        },
      },
    },
  })
})
