/** Long enough for a search that goes back and forth to show, and for one that calls itself to run out of room. */
const LONG = 20_000
/** More than a function takes as arguments. */
const LONG_LIST = 150_000

/** Single values that a file, a person or an answer may hold in any place. */
const SINGLE: readonly (readonly [name: string, value: unknown])[] = [
  ['nothing', undefined],
  ['null', null],
  ['true', true],
  ['zero', 0],
  ['a negative fraction', -0.5],
  ['a huge number', Number.MAX_VALUE],
  ['a whole number too large to count with', 2 ** 53],
  ['no number', Number.NaN],
  ['infinity', Number.POSITIVE_INFINITY],
  ['an empty text', ''],
  ['an id', 'a'],
  ['a time', '2025-03-01T12:00:00Z'],
  ['the name __proto__', '__proto__'],
  ['the name constructor', 'constructor'],
  ['half a character', '\uD83D'],
  ['half a JSON text', '{"a":'],
  ['a long word', 'a'.repeat(LONG)],
  ['long white space', `a${' '.repeat(LONG)}a`],
  ['many lines', '\n'.repeat(LONG)],
  ['many dots', `a@${'a.'.repeat(LONG)}@`],
  ['many dashes', `${'- '.repeat(LONG)}a`],
  ['many brackets', '[{<('.repeat(LONG)],
  ['an empty list', []],
  ['a list with holes', Object.assign(new Array(5), { 2: 'a' })],
  ['a deep list', nested(inside => [inside])],
  ['a deep record', nested(inside => ({ a: inside }))],
  [
    'a record with the names of its prototype',
    JSON.parse('{"__proto__": {}, "constructor": 1, "toString": 1}'),
  ],
]

// Running out of room is an error a reader gets over; tracing each back to the sources takes most of the time.
Error.stackTraceLimit = 0

const longList = new Array(LONG_LIST).fill(null)

/** The same values by themselves, in lists and in records, as deep as answers go. */
export const ODD_VALUES = [
  { name: 'a long list', value: longList },
  { name: 'a record of a long list', value: everyField(longList) },
  ...SINGLE.flatMap(([name, value]) => [
    { name, value },
    { name: `a list of ${name}`, value: [value, value] },
    { name: `a record of ${name}`, value: everyField(value) },
    { name: `a record of lists of ${name}`, value: everyField([value, value]) },
    { name: `a record of records of ${name}`, value: everyField(everyField(value)) },
    { name: `a record of lists of records of ${name}`, value: everyField([everyField(value)]) },
  ]),
]

/** A record that holds the value whichever of its fields is read. */
function everyField(value: unknown): object {
  const field = { value, configurable: true, enumerable: true, writable: true }
  return new Proxy(
    { a: value },
    {
      get: (_, name) => (typeof name === 'string' ? value : undefined),
      has: (_, name) => typeof name === 'string',
      getOwnPropertyDescriptor: (_, name) => (typeof name === 'string' ? field : undefined),
    },
  )
}

function nested(around: (inside: unknown) => unknown): unknown {
  let value: unknown = null
  for (let depth = 0; depth < LONG; depth += 1) value = around(value)
  return value
}
