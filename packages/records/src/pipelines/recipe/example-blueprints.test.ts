/*
 * Checks that the Examples' starting Blueprints survive the parser, fit only suitable steps, and
 * that frames convert to rounded seconds.
 */
import { expect, test } from 'vitest'
import { blueprintSeconds } from '../../blueprint/blueprint.ts'
import { parseBlueprint } from '../../blueprint/parse-blueprint.ts'
import { EXAMPLE_BLUEPRINTS, fittingExampleBlueprint } from './example-blueprints.ts'

test.each(Object.entries(EXAMPLE_BLUEPRINTS))(
  'the Blueprint of %s reads as it is written',
  (_, blueprint) => {
    // Comparing text also catches a changed field order, which `toEqual` would let pass.
    expect(JSON.stringify(parseBlueprint(blueprint))).toBe(JSON.stringify({ ok: true, value: blueprint }))
  },
)

test('a Blueprint fits only steps that hold what it names', () => {
  const steps = ['tk_cut', 'tk_icons'].map(id => ({
    id,
    name: id,
    kind: 'built_in' as const,
    settings: { action: 'copy' },
    reads: [],
    writes: id,
  }))
  expect(fittingExampleBlueprint('talking', steps)).toBe(EXAMPLE_BLUEPRINTS.talking)
  expect(fittingExampleBlueprint('talking', steps.slice(0, 1))).toBe(undefined)
  // The step "story" is named only within an item, and its absence here does not stop the fit.
  expect(fittingExampleBlueprint('story', steps)).toBe(EXAMPLE_BLUEPRINTS.story)
  // An inherited object key must not pass as an Example.
  expect(fittingExampleBlueprint('constructor', steps)).toBe(undefined)
})

test('a frame shows to the nearest thousandth of a second', () => {
  expect([blueprintSeconds(45, 30), blueprintSeconds(1, 30)]).toEqual([1.5, 0.033])
})
