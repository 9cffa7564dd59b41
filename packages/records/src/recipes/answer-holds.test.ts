import { expect, test } from 'vitest'
import { closedObject } from './answer-fields.ts'
import { answerHolds } from './answer-holds.ts'

test('an AI reads what an answer holds, with its choices where they are few, and where it may hold more', () => {
  const beat = { type: 'object', properties: { words: {}, move: { enum: ['slam', 'flip'] } } }
  const many = Array.from({ length: 100 }, (_, n) => `theme ${n}`)
  const properties = { line: {}, beats: { type: 'array', items: beat }, theme: { enum: many } }
  expect(answerHolds(closedObject(properties))).toBe(
    'line, beats (words, move (one of slam, flip), and more), theme',
  )
  expect(answerHolds({ type: 'object', properties: { tips: {} } }, true)).toBe('tips')
  expect(answerHolds(undefined)).toBe('')
})
