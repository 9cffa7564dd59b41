import { expect, test } from 'vitest'
import { lookOf, readCardLook } from './card-look.ts'

test.each([
  [{ brand: true, pick: 'brand' }, true],
  [{ brand: false, pick: 'brand' }, false],
  [{ brand: true, pick: 'recipe' }, false],
  [{ brand: 'yes', pick: 'video' }, false],
])('a stored look %j is one that a card offers: %s', (look, isOffered) => {
  expect(readCardLook(look)).toEqual(isOffered ? look : undefined)
})

test('a card keeps its own look when another is chosen than it offers', () => {
  const card = { look: { brand: false, pick: 'video' } } as const
  expect(lookOf(card, 'recipe')).toBe('recipe')
  expect(lookOf(card, 'brand')).toBe('video')
  expect(lookOf(card)).toBe('video')
  expect(lookOf({}, 'video')).toBeUndefined()
})
