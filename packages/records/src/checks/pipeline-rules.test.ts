/*
 * Pins down how a Post's words are held to the Pipeline's rules and how a script is read into
 * those words. Each test starts from an empty Post with the rules switched off and sets only what
 * it is about, so a finding can come from nothing else. The expected sentences are compared in
 * full, so a change of wording in the rules shows up here too.
 */
import { expect, test } from 'vitest'
import { checkPipelineRules, type PostText, readPostText } from './pipeline-rules.ts'

const post: PostText = { quote: '', narration: '', title: '', caption: '', hashtags: [] }
/**
 * A memory of 0 turns the check for repeated quotes off, and without `credit` no caption has to
 * name anyone.
 */
const rules = { wordsToAvoid: [], quoteMemory: 0 }
const problemsOf = (...args: Parameters<typeof checkPipelineRules>) =>
  checkPipelineRules(...args).map(({ problem }) => problem)

// The table covers the edges of a word: "cat" is not found in "categories" or "cat_food", but is
// in "#cat". Runs of blanks and line breaks count as one gap, and the signs in "a.c (x" stand for
// themselves. Hebrew prefixes for "and" and "the" may precede a word, while a word inside a longer
// one is no match. A rule of only "#" is ignored.
test.each<[string, string, boolean]>([
  ['cat', 'The categories of cat_food', false],
  ['cat', 'A Cat!', true],
  ['cat', '#cat', true],
  ['free  gift', 'A Free gift', true],
  ['free gift', 'free\ngift', true],
  ["don't", 'Don’t', true],
  ['a.c (x', 'abc (x', false],
  ['a.c (x', 'A.C (X', true],
  ['חתול', 'כאן והחתול', true],
  ['מחיר מיוחד', 'המחיר המיוחד', true],
  ['לב', 'כלב', false],
  [' # ', '#', false],
])('the avoided word "%s" is used in "%s": %s', (word, narration, isUsed) => {
  expect(problemsOf({ ...post, narration }, { ...rules, wordsToAvoid: [word] }, [])).toHaveLength(
    isUsed ? 1 : 0,
  )
})

test('avoided words are named with the places that use them', () => {
  const platforms = [{ caption: 'On SALE', hashtags: ['#FreeGift'] }]
  const wordsToAvoid = ['#sale', 'free gift', 'none']
  // "#sale" is found in the quote and in a platform's caption without its sign, and "free gift" in
  // the closed-up hashtag. The finding repeats each word as the rule wrote it.
  expect(checkPipelineRules({ ...post, quote: 'A sale', platforms }, { ...rules, wordsToAvoid }, [])).toEqual(
    [
      {
        owner: 'narration',
        problem:
          'The Post uses words the Pipeline avoids: "#sale" (in the quote and caption), "free gift" (in the hashtags).',
        fix: 'Write it again without "#sale", "free gift".',
      },
    ],
  )
})

test('a title is counted in whole characters', () => {
  // The blanks around the title are trimmed, which leaves 69 cats. Each takes two units of a
  // JavaScript string, so a plain `length` would say 138 and fail this title.
  expect(problemsOf({ ...post, title: ` ${'🐈'.repeat(69)} ` }, rules, [])).toEqual([])
  expect(problemsOf({ ...post, title: '🐈'.repeat(70) }, rules, [])).toEqual([
    'The title is 70 characters; a title must be under 70.',
  ])
})

test('every caption names the Creator', () => {
  const platforms = [
    { caption: 'By Noa', hashtags: [], platform: 'x' as const },
    { caption: '', hashtags: [] },
  ]
  // The blank caption is passed over, but the empty description is not, because it is there. The x
  // caption names the Creator, so only the platform without a name is told beside the description.
  const clip = { ...post, caption: ' ', description: '', platforms }
  expect(problemsOf(clip, { ...rules, credit: ' Noa ' }, [])).toEqual([
    "The Credit is missing: the YouTube description and a platform's caption do not name Noa.",
  ])
})

test('a quote is not used again while the Pipeline remembers it', () => {
  const quote = "Don't stop."
  // Oldest first: the matching quote is the third from the end, so a memory of 3 reaches it and a
  // memory of 2 does not. Case, the curly apostrophe and the punctuation make no difference.
  const past = ['DON’T   stop!', 'Two', 'Three']
  expect(problemsOf({ ...post, quote }, { ...rules, quoteMemory: 3 }, past)).toEqual([
    'The quote "Don\'t stop." was used in one of the Pipeline\'s last 3 Posts.',
  ])
  expect(problemsOf({ ...post, quote }, { ...rules, quoteMemory: 2 }, past)).toEqual([])
  expect(problemsOf({ ...post, quote }, rules, past)).toEqual([])
})

test('a script reads with what it has, and says what it lacks', () => {
  const script = { quote: 'Go', narration: ' Go on. ', title: '' }
  // The Instagram entry has an empty caption and is dropped; the hashtag of the other comes back
  // without its "#".
  const captions = { instagram: { caption: '' }, x: { caption: 'Hi', hashtags: ['#a'] } }
  expect(readPostText({ ...script, captions })).toEqual({
    ok: true,
    value: { ...script, caption: '', hashtags: [], platforms: [{ caption: 'Hi', hashtags: ['a'] }] },
  })
  expect(readPostText({ ...script, captions: 7 })).toMatchObject({ ok: true })
  // A title that is left out is no problem, but a caption that is there as null is. The faults are
  // gathered and told together, the hashtags last.
  expect(readPostText({ quote: ' ', narration: 'a', caption: null, hashtags: 'a' })).toEqual({
    ok: false,
    problems: [
      'The script has no quote as text.',
      'The script has no caption as text.',
      "The script's hashtags are not a list of text.",
    ],
  })
})
