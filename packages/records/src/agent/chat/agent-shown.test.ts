/*
 * Checks how blocks beside an agent's message are read from storage, added to a message and made
 * from a refusal, and how the agent's own words are cut where a refusal repeats them. The three
 * sample blocks below are valid, and most cases spread one of them with a single field changed, so
 * a failed read points at that field.
 */
import { describe, expect, test } from 'vitest'
import { readHelpSource } from '../../help/help-source.ts'
import {
  type AgentShownBlock,
  type PageNumbersBlock,
  type RefusalBlock,
  readAgentShown,
  readPageNumbers,
  readRefusal,
  refusalShown,
  withShown,
  wordsBesideRefusals,
  wordsBesideRefusalsSoFar,
} from './agent-shown.ts'

const refusal: RefusalBlock = { kind: 'refusal', why: 'never', sentence: 'Only you can sign in.' }
/**
 * Sits at the edges of what reads: a change may be negative though a value may not, the title may
 * be empty, and null stands for a number that is not there.
 */
const numbers: PageNumbersBlock = {
  kind: 'page_numbers',
  pageId: 'page',
  days: 7,
  posts: 2,
  views: { value: 10, change: { value: -3, direction: 'down' } },
  engagement: null,
  best: { postId: 'p1', title: '', platforms: ['x'], views: null },
}
const card = {
  kind: 'change',
  id: 'card',
  action: 'delete_asset',
  pageId: 'page',
  what: { id: 'a', name: 'a.png' },
  usedBy: 'every',
} as const

describe('a stored block', () => {
  // "constructor" is a name that plain objects inherit, so a lookup that does not check for own
  // keys would take it for a source.
  test.each([
    ['help', 'test-post', true],
    ['help', 'bell.count', false],
    ['guide', 'bell.count', true],
    ['guide', 'bell', false],
    ['constructor', 'bell', false],
  ])('of the source %s with the id %s', (source, id, reads) => {
    expect(readHelpSource({ kind: 'help_source', source, id }) !== undefined).toBe(reads)
  })

  test('of numbers needs each of them, though there may be none', () => {
    expect(readPageNumbers(numbers)).toEqual(numbers)
    expect(readPageNumbers({ ...numbers, best: null })).toEqual({ ...numbers, best: null })
    // Null says that there is no best Post; undefined counts as a missing field and fails the
    // whole block.
    expect(readPageNumbers({ ...numbers, best: undefined })).toBeUndefined()
    expect(readPageNumbers({ ...numbers, days: 8 })).toBeUndefined()
    expect(readPageNumbers({ ...numbers, views: { value: -1, change: null } })).toBeUndefined()
  })

  test('of a refusal is folded, and keeps a Page only with a screen', () => {
    // The Page goes because no screen came with it, and told goes because it is kept just for the
    // reason "unknown".
    expect(
      readRefusal({ ...refusal, sentence: ' Only  you\ncan sign in. ', page: 'page', told: true }),
    ).toEqual(refusal)
    // "toString" is inherited, not an own key of SCREEN_NAME, so the screen is dropped and takes
    // the Page with it.
    expect(readRefusal({ ...refusal, screen: 'toString', page: 'page' })).toEqual(refusal)
    const onScreen = { ...refusal, why: 'unknown', screen: 'home', page: 'page', told: true }
    expect(readRefusal(onScreen)).toEqual(onScreen)
    // One character over the limit of 400 rejects the refusal; the sentence is not shortened.
    expect(readRefusal({ ...refusal, sentence: 'x'.repeat(401) })).toBeUndefined()
  })

  test('that does not read is left out alone', () => {
    expect(readAgentShown([null, refusal, { kind: 'change' }, card, { ...card, kind: 'card' }])).toEqual([
      refusal,
      card,
    ])
    // Equal blocks are not merged on reading, unlike in withShown, so nine copies stop at the
    // maximum of six.
    expect(readAgentShown(new Array(9).fill(refusal))).toHaveLength(6)
    expect(readAgentShown([{}])).toBeUndefined()
  })
})

test('a message has six blocks, and a card that ended takes its own place among them', () => {
  const others = [1, 2, 3, 4, 5].map(posts => ({ ...numbers, posts }))
  // The card and five numbers fill the six places. The second round adds nothing, and the refusal
  // finds no room. The ended card still gets in, because its id is matched before the room is
  // checked.
  const full = [card, ...others, ...others, refusal].reduce<readonly AgentShownBlock[]>(withShown, [])
  expect(full).toEqual([card, ...others])
  const ended = { ...card, outcome: 'done', done: 1 } as const
  expect(withShown(full, ended)).toEqual([ended, ...others])
})

// Settings belong to no single Page, so the Page is left out there. The reason "unknown" drops
// even a screen that was given.
test.each([
  ['access', 'members', { screen: 'members', page: 'page' }],
  ['not_moved_yet', 'stats', { screen: 'stats', page: 'page' }],
  ['never', 'settings', { screen: 'settings' }],
  ['never', null, {}],
  ['unknown', 'home', {}],
] as const)('a refusal for %s with the screen %s', (why, screen, expected) => {
  const { sentence } = refusal
  expect(refusalShown({ may: false, why, sentence, screen }, 'page')).toEqual({
    kind: 'refusal',
    why,
    sentence,
    ...expected,
  })
})

// The last row keeps its outer spaces: a text from which nothing was cut is returned as it came,
// without trimming.
test.each([
  ['I looked. Only you can sign in.', 'I looked.'],
  ['Only you can sign in. ', ''],
  [' Nothing to cut ', ' Nothing to cut '],
])('of %j the agent is left with %j', (text, left) => {
  expect(wordsBesideRefusals(text, [numbers, refusal])).toBe(left)
  expect(wordsBesideRefusalsSoFar(text, [numbers, refusal])).toBe(left)
})

// "commOn" ends with "On", the first two letters of the refusal, but the cut would fall inside a
// word, so the text stays whole.
test.each([
  ['I looked. Only you c', 'I looked.'],
  ['Only', ''],
  ['I looked at commOn', 'I looked at commOn'],
  ['היי Only you', 'היי'],
])('of %j, still being written, %j is shown', (text, left) => {
  expect(wordsBesideRefusalsSoFar(text, [refusal])).toBe(left)
})
