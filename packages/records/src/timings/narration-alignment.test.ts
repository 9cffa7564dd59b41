import { expect, test } from 'vitest'
import {
  alignToNarration,
  alignWordsToNarration,
  narrationHoles,
  narrationWords,
  wordTimingsWouldChange,
} from './narration-alignment.ts'

const heard = (word: string, start: number, end: number) => ({ word, start, end })

/** Words a second apart, each half a second long. */
const spoken = (text: string) => text.split(' ').map((word, index) => heard(word, index, index + 0.5))
const wordsOf = (result: ReturnType<typeof alignWordsToNarration>) =>
  result.ok ? result.value : result.problems

const YEAR = 'It was well-known — even in 1905, they said.'

test('a dash ends a word, and a lone one is none', () => {
  expect(narrationWords(YEAR)).toEqual('It|was|well-|known|even|in|1905,|they|said.'.split('|'))
  expect(narrationWords('a--b ... שָׁלוֹם')).toEqual(['a--', 'b', 'שָׁלוֹם'])
})

test('a written number takes the time of all the words that say it', () => {
  const voice = spoken('It was well known even in nineteen oh five, they said.')
  expect(wordsOf(alignWordsToNarration(voice, YEAR, 11))).toContainEqual(heard('1905,', 6, 8.5))
  expect(wordsOf(alignWordsToNarration(voice, YEAR, 11, { spelling: 'heard' }))).toContainEqual(
    heard('nineteen oh five,', 6, 8.5),
  )
})

test('a false start belongs to its word', () => {
  const voice = [
    heard('see', 0, 0.2),
    heard('you', 0.2, 0.4),
    heard('to', 0.5, 0.6),
    heard('today', 0.8, 1.2),
  ]
  expect(wordsOf(alignWordsToNarration(voice, 'See you today', 2)).at(-1)).toEqual(heard('today', 0.5, 1.2))
  expect(wordsOf(alignWordsToNarration(voice, 'See you today', 2, { spelling: 'heard' }))).toEqual(voice)
})

test('words that were not heard share the gap they fall in by their letters', () => {
  const voice = [
    heard('The', 0, 0.2),
    heard('cat', 0.3, 0.5),
    heard('on', 1.9, 2),
    heard('the', 2, 2.1),
    heard('mat', 2.1, 2.5),
  ]
  const narration = 'The black cat sat quietly on the mat'
  expect(wordsOf(alignWordsToNarration(voice, narration, 3)).slice(1, 5)).toEqual([
    heard('black', 0.2, 0.3),
    heard('cat', 0.3, 0.5),
    heard('sat', 0.5, 0.92),
    heard('quietly', 0.92, 1.9),
  ])
  expect(narrationHoles(voice, narration, 3)).toEqual([
    { from: 0.2, to: 0.3, words: ['black'] },
    { from: 0.5, to: 1.9, words: ['sat', 'quietly'] },
  ])
  const long = alignToNarration(voice, narration, 3, { fill: ({ from, to }) => to - from > 1 })
  expect(long.ok && long.value.words).toHaveLength(7)
})

test('words before the first heard one and after the last are given a usual pace', () => {
  const voice = [heard('the', 1, 1.2), heard('cat', 1.2, 2.5)]
  expect(wordsOf(alignWordsToNarration(voice, 'Well the cat', 3))[0]).toEqual(heard('Well', 0.68, 1))
  expect(wordsOf(alignWordsToNarration(voice, 'the cat sleep', 3)).at(-1)).toEqual(heard('sleep', 2.5, 2.9))
  expect(wordsOf(alignWordsToNarration(voice, 'the cat sleep', 2.6)).at(-1)).toMatchObject({ end: 2.6 })
})

test('a voice that does not say the narration is refused', () => {
  expect(alignWordsToNarration(spoken('the cat flew home'), 'the cat sat quietly', 4)).toEqual({
    ok: false,
    problems: [
      "Only 2 of the narration's 4 words are in the transcript (50%, at least 60% are needed): the voice does not say this narration.",
    ],
  })
  expect(alignWordsToNarration(spoken('the'), ' — ', 4).ok).toBe(false)
})

test('fillers and noise are dropped from the heard words, and other extra words stay', () => {
  const voice = [heard('the', 0, 0.2), heard('um', 0.2, 0.4), heard('k', 0.4, 0.43), heard('red', 0.5, 0.55)]
  const words = wordsOf(
    alignWordsToNarration([...voice, heard('cat', 1, 2)], 'the cat', 2, { spelling: 'heard' }),
  )
  expect(words).toEqual([heard('the', 0, 0.2), heard('red', 0.5, 0.55), heard('cat', 1, 2)])
})

test('timings that already are the narration would not change', () => {
  expect(wordTimingsWouldChange(spoken('The cat, asleep.'), 'The cat, asleep.')).toBe(false)
  expect(wordTimingsWouldChange(spoken('the um cat'), 'the cat')).toBe(true)
  expect(wordTimingsWouldChange(spoken('something else'), 'the cat')).toBe(false)
  expect(wordTimingsWouldChange([], 'the cat')).toBe(false)
})
