import { expect, test } from 'vitest'
import { popUpText } from './pop-up-text.ts'

test('a pop-up fits into what Windows holds, and has a body', () => {
  expect(popUpText({ title: 'Post', body: '' })).toEqual({ title: 'Post', body: 'Post' })
  const { title, body } = popUpText({ title: 'ש'.repeat(100), body: '🎬'.repeat(200) })
  expect(title.length).toBeLessThan(64)
  expect(body.length).toBeLessThan(256)
  expect(body.isWellFormed()).toBe(true)
})
