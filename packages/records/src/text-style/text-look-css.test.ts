import { expect, test } from 'vitest'
import { lookCss } from './text-look-css.ts'

test.each([
  ['box', '#ffffff', { letters: {}, box: 'rgba(17,17,17,0.86)' }],
  ['box', '#000000', { letters: {}, box: 'rgba(255,255,255,0.9)' }],
  [
    'outline',
    '#000000',
    { letters: { '-webkit-text-stroke': '0.05em #ffffff', 'paint-order': 'stroke fill' } },
  ],
  [
    'shadow',
    '#ffffff',
    { letters: { 'text-shadow': '0 0.03em 0.19em rgba(0,0,0,0.6), 0 0.007em 0.02em rgba(0,0,0,0.5)' } },
  ],
  ['constructor', '#ffffff', { letters: {} }],
])('the look "%s" sets off letters in %s', (look, ink, style) => {
  expect(lookCss(look, ink)).toEqual(style)
})
