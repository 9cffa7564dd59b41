import { expect, test } from 'vitest'
import { DAY_MS } from '../core/calendar-days.ts'
import { parseTypedWords, TYPED_WORDS_MAX, type TypedWords, withTypedWords } from './typed-words.ts'

const placesOf = (all: TypedWords) => all.map(({ place }) => place)

test('typed words are replaced, forgotten, and gone after a month', () => {
  let all = withTypedWords([], { place: 'idea', words: 'Bre' }, 0)
  all = withTypedWords(all, { place: 'caption', words: 'Rye' }, DAY_MS)
  all = withTypedWords(all, { place: 'idea', words: 'Bread' }, 2 * DAY_MS)
  expect(all.map(({ place, words }) => [place, words])).toEqual([
    ['caption', 'Rye'],
    ['idea', 'Bread'],
  ])
  expect(parseTypedWords(JSON.parse(JSON.stringify(all)))).toEqual(all)
  expect(placesOf(withTypedWords(all, { place: 'caption', words: null }, 2 * DAY_MS))).toEqual(['idea'])
  expect(placesOf(withTypedWords(all, { place: 'note', words: 'N' }, 31.5 * DAY_MS))).toEqual([
    'idea',
    'note',
  ])
})

test('when there is too much of it, the oldest goes', () => {
  const long = 'x'.repeat(TYPED_WORDS_MAX)
  const add = (all: TypedWords, words: string) => withTypedWords(all, { place: String(all.length), words }, 0)
  expect(placesOf([long, long, long, long].reduce(add, []))).toEqual(['1', '2', '3'])
  const many = Array.from({ length: 60 }, (_, place) => ({ place: `p${place}`, words: 'x' }))
  const kept = many.reduce<TypedWords>((all, entry) => withTypedWords(all, entry, 0), [])
  expect([kept.length, kept[0]?.place]).toEqual([50, 'p10'])
})
