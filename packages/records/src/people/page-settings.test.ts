import { expect, test } from 'vitest'
import { readPageChanged } from './live-updates.ts'
import { readMyPages } from './my-pages.ts'
import { parsePageChoices, withPageChoice } from './page-choices.ts'
import { checkPageEdit, readPageSettings, readSavedPage } from './page-settings.ts'

const ANA = { id: 'u1', username: 'ana', displayName: '' }
const SETTINGS = {
  id: 'p1',
  name: 'Harbour Bakery',
  colour: '#5B3FD9',
  logo: 'l1',
  timeZone: 'Europe/London',
  createdAt: '2025-01-02T03:04:05.000Z',
  createdBy: { ...ANA, photo: 'ph1' },
  managers: [ANA],
  counts: { members: 1, channels: 0, pipelines: 0, posts: 0, invitations: 0, libraryBytes: 12 },
}

test("a Page's settings are read as they stand", () => {
  expect(readPageSettings(SETTINGS, 'p1')).toEqual({ ok: true, value: SETTINGS })
})

test.each([
  [
    { ...SETTINGS, id: 'p2', name: '', managers: [] },
    [
      'The online service answered with another Page than the one asked for.',
      'The Page has no name.',
      'The Page lists no Manager.',
    ],
  ],
  [
    { ...SETTINGS, managers: [ANA, { ...ANA, id: '../x' }], counts: { ...SETTINGS.counts, posts: -1 } },
    [
      'Manager 2 of the Page is not a person this app can show.',
      "The Page's count of posts is not a number.",
    ],
  ],
  [
    { ...SETTINGS, counts: undefined },
    Object.keys(SETTINGS.counts).map(key => `The Page's count of ${key} is not a number.`),
  ],
  ['nothing', ["The online service's answer is not a Page's settings."]],
])('settings that do not hold together report all that is wrong (%#)', (body, problems) => {
  expect(readPageSettings(body, 'p1')).toEqual({ ok: false, problems })
})

test('an edit holds only what was given', () => {
  expect(checkPageEdit({ colour: '#A8326B' })).toEqual({ ok: true, value: { colour: '#a8326b' } })
  expect(checkPageEdit({ name: null })).toEqual({
    ok: false,
    problems: [{ field: 'name', rule: 'required' }],
  })
  expect(checkPageEdit({})).toMatchObject({ ok: false, problems: [{ field: 'name' }, { field: 'colour' }] })
})

test('a saved edit is only believed about its own Page', () => {
  const page = { id: 'p1', name: 'New', colour: '#123456' }
  expect(readSavedPage({ page }, 'p1')).toEqual({ ok: true, value: { name: 'New', colour: '#123456' } })
  expect(readSavedPage({ page }, 'p2').ok).toBe(false)
})

test("one Page that does not read fails the person's whole list, by its place", () => {
  const page = { id: 'p1', name: 'Harbour Bakery', colour: '#5B3FD9', logo: '?' }
  const mine = { page, access: 'viewer' }
  expect(readMyPages({ pages: [mine] })).toEqual({
    ok: true,
    value: [{ id: 'p1', name: 'Harbour Bakery', colour: '#5b3fd9', logo: null, access: 'viewer' }],
  })
  expect(readMyPages({ pages: [mine, { page, access: 'owner' }, mine] })).toEqual({
    ok: false,
    problems: ["Page 2 in the online service's answer is not a Page with the person's access to it."],
  })
})

test('only the live messages of a Page are heard', () => {
  const message = { type: 'page_changed', pageId: 'p1', change: 'posts' }
  expect(readPageChanged(JSON.stringify({ ...message, more: 1 }))).toEqual(message)
  for (const other of ['{', 'null', { ...message, type: 'hello' }, { ...message, change: 'weather' }]) {
    expect(readPageChanged(typeof other === 'string' ? other : JSON.stringify(other))).toBeUndefined()
  }
})

test("a person's Page choice is kept beside the others', whatever their ids are", () => {
  const stored = parsePageChoices(JSON.parse('{"u1": {"kind": "all"}, "u2": {"kind": "page", "pageId": ""}}'))
  const after = withPageChoice(stored, '__proto__', { kind: 'page', pageId: 'p1' })
  expect(Object.entries(after)).toEqual([
    ['u1', { kind: 'all' }],
    ['__proto__', { kind: 'page', pageId: 'p1' }],
  ])
})
