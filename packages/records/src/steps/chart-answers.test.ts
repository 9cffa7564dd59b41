import { expect, test } from 'vitest'
import { EXAMPLE_BLUEPRINTS } from '../pipelines/recipe/example-blueprints.ts'
import type { ExampleId } from '../recipes/examples.ts'
import type { Step } from '../recipes/recipe.ts'
import { DEFAULT_TEXT_STYLE } from '../text-style/text-style.ts'
import { keepsToAnswer, placedByChart } from './chart-answers.ts'

const BY_HAND = { x: 0.5, y: 0.3, width: 0.5, height: 0.2 }

function step(action: string): Step {
  return { id: action, name: action, kind: 'built_in', settings: { action }, reads: [], writes: action }
}

function recipeOf(example: ExampleId, action: string, zone?: string) {
  const { parts, ...blueprint } = EXAMPLE_BLUEPRINTS[example]
  const placed = parts.map(part => (part.kind === 'words' && zone ? { ...part, zone } : part))
  return { steps: [step(action)], blueprint: { ...blueprint, parts: placed } }
}

test.each([
  ['kinetic', 'kinetic_render', 'upper', 0.26],
  ['kinetic', 'kinetic_render', 'lower', 0.62],
  ['kinetic', 'kinetic_render', 'middle', undefined],
  ['lyric_motion', 'lyric_motion_render', 'middle', 0.5],
  ['footage_line', 'lyric_motion_render', 'lower', 0.67],
  ['footage_line', 'lyric_motion_render', undefined, undefined],
  ['motion_promo', 'motion_promo_render', 'lower', undefined],
] as const)('the moving words of %s (%s) with the place %s are centred at %s', (example, action, zone, y) => {
  expect(placedByChart(DEFAULT_TEXT_STYLE, recipeOf(example, action, zone)).box?.y).toBe(y)
})

test('words that a Member placed by hand stay there, and the chart offers no other place', () => {
  const recipe = recipeOf('kinetic', 'kinetic_render', 'lower')
  const style = { ...DEFAULT_TEXT_STYLE, box: BY_HAND }
  expect(placedByChart(style, recipe).box).toEqual(BY_HAND)
  expect(keepsToAnswer(recipe, 'words', 'top')).toBe(true)
  expect(keepsToAnswer({ ...recipe, wordsPlaced: BY_HAND }, 'words', 'top')).toBe(false)
})
