import { expect, test } from 'vitest'
import { isNameTyped, svgSize } from './page-settings.ts'

test.each([
  ['<?xml version="1.0"?>\n<SVG width="2cm" height=\'.5cm\' viewBox="0 0 9 9">', { width: 2, height: 0.5 }],
  ['<svg width="100%" height="100%" viewBox=" 0,0 30 20 ">', { width: 30, height: 20 }],
  ['<svg stroke-width="2" height="5" viewBox="0 0 30 20">', { width: 30, height: 20 }],
  ['<svg width="0" height="5">', null],
  ['<svg viewBox="0 30 20"><rect width="4" height="4"/>', null],
  ['<svgx width="4" height="4">', null],
])('the size of %s', (text, size) => {
  expect(svgSize(text)).toEqual(size)
})

test.each([
  ['Rosa’s "Cakes"', " Rosa's “Cakes” ", true],
  ['תל־אביב – Cakes\u00A0& more', 'תל-אביב - Cakes & more', true],
  ['Hollow Bakery', '\u2068Hollow Bakery \u2069', true],
  ['Rosa’s', 'Rosas', false],
  ['Rosa ❤️ Cakes 👩🏽‍🍳', 'Rosa Cakes', true],
  ['\u200F👩‍🍳', '', false],
  ['🥐', '🥐', true],
])('%s typed as %s: %s', (name, typed, isTyped) => {
  expect(isNameTyped(typed, name)).toBe(isTyped)
})
