/*
 * Pins down how a plan is found in account answers of unknown form, and which steps a free plan
 * holds back.
 */
import { expect, test } from 'vitest'
import { readCanvaPlan, readRunwayPlan, stepsNeedingPaidPlan } from './tool-plan.ts'

// A free word wins over a paid one, a plan key with no known word lets the search go on, and a key
// is found on the fourth level but not on the fifth.
test.each([
  [{ plan: { name: 'Free Pro trial' } }, 'free'],
  [{ account: { subscription: 'Pro' } }, 'paid'],
  [{ tier: 'trial', user: { planName: 'Creator' } }, 'paid'],
  [{ tier: 'trial' }, undefined],
  [{ a: { b: { c: { plan: 'pro' } } } }, 'paid'],
  [{ a: { b: { c: { d: { plan: 'pro' } } } } }, undefined],
  [[{ plan: 'pro' }], undefined],
  [{ planet: 'free' }, undefined],
])('the plan in an answer is found: %j', (answer, plan) => {
  expect(readCanvaPlan(answer)).toBe(plan)
})

test("Runway's video models tell the plan that it does not name", () => {
  expect(readRunwayPlan({ limits: { availableVideoModels: [] } })).toBe('free')
  expect(readRunwayPlan({ limits: { availableVideoModels: ['gen-5'] } })).toBe('paid')
  // A named plan goes before the models, so the empty list does not make this one free.
  expect(readRunwayPlan({ plan: 'Standard', availableVideoModels: [] })).toBe('paid')
})

test('a free plan keeps some kinds of steps for a paid one', () => {
  // The steps come in the order of ADDON_STEPS, not in that of the rule; pictures are missing
  // because the free plan has them.
  expect(stepsNeedingPaidPlan('runway', 'free')).toEqual([
    'voice',
    'music_and_sound',
    'video_clips',
    'editing',
  ])
  expect(stepsNeedingPaidPlan('runway', undefined)).toEqual([])
  // An id that plain objects inherit must find no rule.
  expect(stepsNeedingPaidPlan('constructor', 'free')).toEqual([])
})
