import { expect, test } from 'vitest'
import { answerHolds } from './answer-holds.ts'

test('an AI reads what an answer holds, with its choices where they are few', () => {
  const beat = { type: 'object', properties: { words: {}, move: { enum: ['slam', 'flip'] } } }
  const many = Array.from({ length: 100 }, (_, n) => `theme ${n}`)
  const properties = { line: {}, beats: { type: 'array', items: beat }, theme: { enum: many } }
  expect(answerHolds({ type: 'object', properties })).toBe(
    'line, beats (words, move (one of slam, flip)), theme',
  )
  expect(answerHolds(undefined)).toBe('')
})
