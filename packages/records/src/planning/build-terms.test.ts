import { expect, test } from 'vitest'
import { EXAMPLE_BLUEPRINTS } from '../pipelines/recipe/example-blueprints.ts'
import {
  buildComputerOf,
  buildCostOkOf,
  cardBuildTerms,
  readBuildCostOk,
  readBuildTerms,
} from './build-terms.ts'

const card = { example: 'storybook' } as const
const blueprint = EXAMPLE_BLUEPRINTS.storybook
/** As an AI may write it, without the steps that paint its scenes. */
const parts = blueprint.parts.map(part => (part.kind === 'scene' ? { ...part, items: [{ from: 0 }] } : part))

test.each([
  [null, 'no_graphics_card'],
  [{ vendor: 'amd', memoryGb: 24 }, 'no_graphics_card'],
  [{ vendor: 'nvidia', memoryGb: 6 }, 'no_graphics_card'],
  [{ vendor: 'nvidia', memoryGb: 8 }, 'graphics_card'],
] as const)('a Build on a Computer with the card %j counts as one on %s', (graphicsCard, expected) => {
  expect(buildComputerOf(graphicsCard)).toBe(expected)
})

test.each([
  ['of an Example', card, true],
  ['that was adapted', { ...card, start: 'adapted', blueprint: { ...blueprint, parts } }, true],
  ['copied from another Pipeline', { ...card, recipeFrom: { pipelineId: 'p1' } }, false],
  ['composed fresh', { ...card, start: 'built_fresh', blueprint }, false],
  ['still to be composed', { ...card, start: 'built_fresh' }, true],
] as const)('a Recipe %s has a price: %s', (_, priced, hasPrice) => {
  expect(cardBuildTerms(priced, 'graphics_card').price).toEqual(
    hasPrice
      ? [
          { tool: 'higgsfield', amount: 37.5 },
          { tool: 'elevenlabs', amount: 2800 },
        ]
      : [],
  )
})

test('kept terms take their estimates from today', () => {
  const stored = { computer: 'no_graphics_card', minutes: { from: 1, to: 2 }, tries: 9, price: [] }
  expect(readBuildTerms(stored)).toEqual(cardBuildTerms({ example: 'kinetic' }, 'no_graphics_card'))
})

test.each([
  [[{ tool: 'elevenlabs', amount: 0 }], true],
  [[{ tool: 'elevenlabs', amount: -1 }], false],
  [[{ tool: 'elevenlabs', amount: Number.POSITIVE_INFINITY }], false],
  [[{ tool: 'canva', amount: 1 }], false],
  [
    [
      { tool: 'elevenlabs', amount: 1 },
      { tool: 'elevenlabs', amount: 2 },
    ],
    false,
  ],
  [undefined, false],
])('a price of %j reads: %s', (price, reads) => {
  const costOk = { price, at: '2025-03-01T12:00:00.000Z' }
  expect(readBuildCostOk(costOk)).toEqual(reads ? costOk : undefined)
  expect(readBuildTerms({ computer: 'graphics_card', price }) !== undefined).toBe(reads)
})

test('the cost OK of some terms reads back', () => {
  const costOk = buildCostOkOf(cardBuildTerms(card, 'graphics_card'), Date.UTC(2025, 2, 1))
  expect(readBuildCostOk(JSON.parse(JSON.stringify(costOk)))).toEqual(costOk)
  expect(readBuildCostOk({ ...costOk, at: 'yesterday' })).toBeUndefined()
})
