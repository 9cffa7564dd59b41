import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { expect, test } from 'vitest'
import { buildRecipes, withCardTools, withLaterTools } from './build-recipes.ts'
import { VOICE } from './fixtures/test-build.ts'

const PROMO = bundledExampleRecipes('motion_promo', { name: 'Bakery', goal: 'Sell bread' })
const PRICE = [{ tool: 'elevenlabs', amount: 500 }] as const

const voiceIsPaid = ({ steps }: Recipe) => steps.find(({ id }) => id === 'voice')?.tool === 'elevenlabs'

test.each([
  ['priced', PRICE, {}, true],
  ['not priced', [], {}, false],
  ['priced, but not signed in', PRICE, { elevenlabs: { kind: 'not_signed_in' } }, false],
] as const)('a tool that is %s never makes a draft', (_, price, lacking, paysInFull) => {
  const { draft, full } = buildRecipes({ ...PROMO, tools: [VOICE] }, lacking, {
    price,
    at: '2025-03-01T12:00:00Z',
  })
  expect([voiceIsPaid(draft), voiceIsPaid(full)]).toEqual([false, paysInFull])
})

test("a card's free voice takes the place of the Example's paid one", () => {
  expect(voiceIsPaid(withCardTools(PROMO, 'motion_promo', [{ ...VOICE, tool: 'kokoro' }]))).toBe(false)
})

test('a voice that somebody chose while the Build ran takes the place of the one it was built with', () => {
  const free = { ...VOICE, tool: 'kokoro' }
  const kept = withLaterTools({ ...PROMO, tools: [VOICE] }, PROMO, 'motion_promo', [free])
  expect([voiceIsPaid(kept), kept.tools]).toEqual([false, [free]])
  expect(voiceIsPaid(withLaterTools(kept, PROMO, 'motion_promo', [VOICE]))).toBe(true)
})
