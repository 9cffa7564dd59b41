import { expect, test } from 'vitest'
import { styleProperties } from './style-properties.ts'
import { tokens } from './tokens.ts'

const THEMES = ['light', 'dark'] as const
const STATES = Object.keys(tokens.color).flatMap(name => /^state-(.+)-mark$/.exec(name)?.[1] ?? [])

test.each(THEMES)('every badge can be read and every mark seen in the %s theme', theme => {
  const colour = (name: string) => tokens.color[name]?.[theme] ?? ''
  expect(STATES).toHaveLength(13)
  for (const state of STATES) {
    const fg = colour(`state-${state}-fg`)
    const mark = colour(`state-${state}-mark`)
    expect(contrast(fg, colour(`state-${state}-bg`)), `${state} on its badge`).toBeGreaterThan(4.5)
    expect(contrast(mark, colour('surface')), `${state}'s mark on a card`).toBeGreaterThan(3)
    expect(luminance(mark), `${state}'s mark against its text`).toBeGreaterThan(luminance(fg))
  }
  for (const text of ['ink', 'ink-muted', 'ink-faint', 'beat-text', 'state-failed-fg']) {
    for (const ground of ['canvas', 'surface', 'surface-sunken', 'surface-raised']) {
      expect(contrast(colour(text), colour(ground)), `${text} on ${ground}`).toBeGreaterThan(4.5)
    }
  }
  expect(contrast(colour('border-control'), colour('surface'))).toBeGreaterThan(3)
})

test('the style sheet holds every token once, and the dark theme changes colours and shadows only', () => {
  const [light = '', ...dark] = styleProperties().split(/(?=:root)/)
  const names = [...light.matchAll(/(--[\w-]+):/g)].map(([, name]) => name)
  expect(names).toHaveLength(141)
  expect(new Set(names).size).toBe(141)
  expect(light).toContain('--type-title-1-letter-spacing: -0.015em;')
  expect(light).not.toContain('--type-body-letter-spacing')
  const themedNames = [...Object.keys(tokens.color), ...Object.keys(tokens.shadow)].map(name => `--${name}`)
  for (const block of dark) {
    expect([...block.matchAll(/(--[\w-]+):/g)].map(([, name]) => name)).toEqual(themedNames)
    expect(block).toContain('--canvas: #110F16;')
  }
})

/** After a change of the tokens: npx vitest run packages/design-system -u */
test('the style sheet that the window imports is the one of these tokens', async () => {
  await expect(styleProperties()).toMatchFileSnapshot('./tokens.css')
})

function contrast(one: string, other: string): number {
  const [dark = 0, light = 0] = [luminance(one), luminance(other)].sort((a, b) => a - b)
  return (light + 0.05) / (dark + 0.05)
}

function luminance(colour: string): number {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5]
    .map(at => Number.parseInt(colour.slice(at, at + 2), 16) / 255)
    .map(part => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4))
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}
