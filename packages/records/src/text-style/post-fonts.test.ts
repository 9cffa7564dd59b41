import { expect, test } from 'vitest'
import { drawnFont, isPostFontId, POST_FONT_CATEGORIES, POST_FONTS, postFontHasHebrew } from './post-fonts.ts'

test.each([
  ['bricolage', true],
  ['Bricolage', false],
  ['bricolage ', false],
  ['constructor', false],
  [7, false],
])('%j is the id of a Post font: %s', (value, isId) => {
  expect(isPostFontId(value)).toBe(isId)
})

test('the first face of each kind is what a reading of that kind chooses', () => {
  const first = POST_FONT_CATEGORIES.map(({ id }) => POST_FONTS.find(({ category }) => category === id)?.id)
  expect(first).toEqual(['bricolage', 'archivo', 'playfair', 'pacifico', 'marker', 'bungee'])
  expect(POST_FONTS.slice(-2).map(({ id }) => id)).toEqual(['tinos', 'varela-round'])
})

test('a lyric is drawn with a width for its Hebrew letters', () => {
  const archivo = { family: 'Archivo Narrow', weight: 700 }
  expect(drawnFont('archivo', 'lyric')).toEqual({ ...archivo, width: 1, hebrewWidth: 1.44 })
  expect(drawnFont('archivo', 'promoCaps')).toEqual({ ...archivo, width: 1.29 })
})

test('half of the faces have Hebrew letters', () => {
  expect(POST_FONTS.filter(({ id }) => postFontHasHebrew(id))).toHaveLength(50)
  expect(POST_FONTS).toHaveLength(97)
})
