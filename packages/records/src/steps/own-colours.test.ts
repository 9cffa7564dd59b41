import { expect, test } from 'vitest'
import { inOwnColours } from './own-colours.ts'

const [WHITE, NAVY, RED, ORANGE] = ['#ffffff', '#1d3557', '#e63946', '#f4a261']

test.each([
  ['quote_picture', 'looks', RED, { text: NAVY, accent: RED }],
  ['quote_picture', 'looks', ORANGE, { text: NAVY, accent: ORANGE }],
  ['motion_promo_render', 'palettes', RED, { ink: NAVY, accent: RED }],
  // A promo's figures are set in its accent.
  ['motion_promo_render', 'palettes', ORANGE, { ink: NAVY, accent: NAVY, shapes: ORANGE }],
  ['kinetic_render', 'palettes', ORANGE, { alt: { background: ORANGE, ink: NAVY } }],
])('%s has a place in its %s for the accent %s of a white ground', (action, setting, accent, drawn) => {
  const settings = { action, [setting]: { paper: {} } }
  const step = {
    id: 'draw',
    name: 'Draw',
    kind: 'built_in',
    settings,
    reads: [],
    writes: 'draw/post',
  } as const
  expect(inOwnColours(step, [WHITE, NAVY, accent]).settings[setting]).toMatchObject({ paper: drawn })
})
