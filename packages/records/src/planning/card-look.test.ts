import { expect, test } from 'vitest'
import { lookChoices, lookOf, readCardLook, startingLook } from './card-look.ts'

test.each([
  [{ pick: 'video' }, 'video'],
  [{ brand: true, pick: 'brand' }, 'recipe'],
  [{ pick: 'other' }, undefined],
])('a stored look %j is read as %s', (look, pick) => {
  expect(readCardLook(look)?.pick).toBe(pick)
})

test('a card keeps its own look when another is chosen than it offers', () => {
  const card = { look: { pick: 'video' } } as const
  expect(lookOf(card, 'recipe')).toBe('recipe')
  expect(lookOf(card, 'brand')).toBe('video')
  expect(lookOf(card)).toBe('video')
  expect(lookOf({}, 'video')).toBeUndefined()
})

test('a card offers what its Posts can take from the video', () => {
  expect(startingLook({ example: 'talking' })).toBeUndefined()
  expect(startingLook({ example: 'kinetic', start: 'built_fresh' })).toBeUndefined()
  expect(startingLook({ example: 'kinetic' })).toEqual({ pick: 'video' })
  expect(lookChoices('quote_picture')[0]?.small).toBe('Its colours')
})
