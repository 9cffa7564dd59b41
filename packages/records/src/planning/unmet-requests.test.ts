/*
 * Checks which unmet requests may be told, and in what form, by passing small cards and texts to
 * the real functions without mocks. The first two tables cover the filters for copied words and
 * for file or video names. The tests after them run whole cards through `unmetRequestsOf`, which
 * uses both filters and keeps one request for a key. The last test covers questions to Help and
 * kinds of Post, which are read on their own.
 */
import { expect, test } from 'vitest'
import {
  type CardUnmet,
  helpUnmetOf,
  namesTheVideo,
  postKindOf,
  repeatsMemberWords,
  unmetRequestsOf,
} from './unmet-requests.ts'

function ask(wanted: string, summary = 'A summary of the agent', topic = 'baking') {
  return { wanted, summary, topic }
}

function card(more: Partial<CardUnmet>): CardUnmet {
  return { example: 'storybook', ...more }
}

// A copy needs six words in a row, compared without case or punctuation. "seven" breaks the run in
// the second row, and "bone" is not "one" because whole words are compared.
test.each([
  ['He wants one two THREE, four-five six.', true],
  ['one two three four five seven six', false],
  ['bone two three four five six', false],
])('%j copies the Member: %s', (text, copies) => {
  expect(repeatsMemberWords(text, ['Hi', 'Please: one, two, three, four, five, six!'])).toBe(copies)
})

// The stem "beach day" has eight letters and is found without its extension. "day" has three,
// under the least of six, so "a day out" passes. A lone ".mp4" has no name before its dot, and the
// slashes in "24/7/365" follow digits, so neither counts.
test.each([
  ['like beach.MP4', true],
  ['like (beach).mov, but longer', true],
  ['about .mp4 files', false],
  ['C:/clips', true],
  ['in clips\\summer', true],
  ['kept in ~/clips/summer', true],
  ['see "/home/me"', true],
  ['either/or and 24/7/365', false],
  ['from www.example.com', true],
  ['a Beach Day out', true],
  ['a day out', false],
])('%j names a file or a video: %s', (text, names) => {
  expect(namesTheVideo(text, ['beach day.mp4', 'day.mp4'])).toBe(names)
})

// The key drops a last "s" unless another "s" stands before it: "recipe videos" gives "recipe
// video", while "glass" stays and "glas" gives "gla". The first card with a key wins.
test('a kind of Post that is not made is told once', () => {
  const cards = [
    card({ asked: ask('Recipe videos', 'The first') }),
    card({ asked: ask('recipe video', 'The second') }),
    card({ asked: ask('glass') }),
    card({ asked: ask('glas') }),
  ]
  expect(unmetRequestsOf(cards, [])).toEqual([
    { ...ask('Recipe videos', 'The first'), fellBackTo: 'storybook' },
    { ...ask('glass'), fellBackTo: 'storybook' },
    { ...ask('glas'), fellBackTo: 'storybook' },
  ])
})

test('what a Post goes without is told by how the Post is made', () => {
  // The same wish is told twice here because the kind is part of the key. The part without `asked`
  // yields nothing.
  const leftOut = [
    { point: true, asked: ask('dancing bears') },
    { point: false, asked: ask('dancing bears') },
    { point: false },
  ]
  const { closest, left_out: side } = {
    closest: { kind: 'closest', ...ask('dancing bears') },
    left_out: { kind: 'left_out', ...ask('dancing bears') },
  }
  expect(unmetRequestsOf([card({ start: 'adapted', leftOut })], [])).toEqual([
    { ...closest, start: 'adapted', example: 'storybook' },
    { ...side, start: 'adapted', example: 'storybook' },
  ])
  expect(unmetRequestsOf([card({ start: 'built_fresh', leftOut })], [])).toEqual([
    { ...closest, start: 'built_fresh' },
    { ...side, start: 'built_fresh' },
  ])
  expect(unmetRequestsOf([card({ start: 'adapted', partDeclined: 'waiting', leftOut })], [])).toEqual([])
})

// A key is taken only by a request that passes the filters, so the third card can still fill it
// after two were dropped.
test("a request that gives the Member's words or files away is not told, and makes room for one that does not", () => {
  const cards = [
    card({ asked: ask('cooking videos', 'My grandmother cooks in her old kitchen') }),
    card({ asked: ask('cooking videos', 'Like beach day.mp4') }),
    card({ asked: ask('cooking videos', 'Somebody cooks') }),
  ]
  expect(unmetRequestsOf(cards, ['my grandmother cooks in her old kitchen'])).toMatchObject([
    { summary: 'Somebody cooks' },
  ])
})

test('a question or a kind of Post without words is nothing to tell', () => {
  expect(helpUnmetOf(' ?! ')).toBeUndefined()
  // The question runs past 200 characters and is cut there, with no space left at its end.
  expect(helpUnmetOf(`How do I ${'very '.repeat(60)}`)).toMatchObject({
    question: expect.stringMatching(/very$/),
  })
  expect(postKindOf('--', [])).toBeUndefined()
  // Two words of the Member's are too few to count as copied.
  expect(postKindOf(' Recipe\nvideos ', ['Recipe videos'])).toBe('Recipe videos')
})
