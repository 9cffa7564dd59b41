import { expect, test } from 'vitest'
import type { Step } from '../recipes/recipe.ts'
import { freeStepsGates, freeStepsRemake, freeStepsReport, freeStepsWhy, soundMadeBy } from './free-steps.ts'

function step(id: string, kind: Step['kind'], more: Partial<Step> = {}): Step {
  return { id, name: id, kind, settings: {}, reads: [], writes: id, ...more }
}

const voice = step('voice', 'tool', { tool: 'elevenlabs' })
const icons = (pictures: string) =>
  step('icons', 'built_in', { settings: { action: 'talking_icons', pictures } })
const STEPS = [
  step('song', 'built_in'),
  step('text', 'ai'),
  step('plan', 'ai'),
  voice,
  step('checks', 'check'),
]

test('words that do not fit stop a Post, unless they are only heard', () => {
  const freeChecks = [
    { rule: 'fit', part: 'line', item: 1, sentence: 'The line is too long.' },
    { rule: 'fit', part: 'captions', sentence: 'The captions are too long.' },
    { rule: 'together', sentence: 'Two lines lie over each other.' },
  ]
  const writtenBy = new Map([['line', 'text']])
  const found = { before: 'voice', freeChecks, writtenBy, heardOnly: ['captions'] }
  const report = freeStepsReport({ ...found, selfCheck: [] })
  expect(report.findings).toEqual([
    {
      from: 'free_checks',
      rule: 'fit',
      kind: 'must-fix',
      sentence: 'The line is too long.',
      part: 'line',
      item: 1,
      step: 'text',
    },
    {
      from: 'free_checks',
      rule: 'fit',
      kind: 'worth-knowing',
      sentence: 'The captions are too long.',
      part: 'captions',
    },
  ])
  expect(report.passed).toBe(false)
  expect(freeStepsWhy(report)).toMatch(/^Some words are too long/)
  expect(freeStepsRemake(report, STEPS, 3)).toBe('text')
  expect(freeStepsReport(found).findings.map(({ rule }) => rule)).toEqual(['fit', 'fit', 'together'])
})

test('a fault of no known step is made again from the last AI step before the gate', () => {
  const report = freeStepsReport({ before: 'voice', cannotDraw: ['No.'] })
  expect([0, 1, 2, 3].map(gate => freeStepsRemake(report, STEPS, gate))).toEqual([
    undefined,
    'song',
    'text',
    'plan',
  ])
})

test('a sound that is wrong in another way fails the report and stops nothing', () => {
  const measure = { kind: 'must-fix', problem: 'It is black.', fix: 'Make it again.', step: 'song' } as const
  const report = freeStepsReport({
    before: 'voice',
    measures: [{ ...measure, measure: 'black', where: '1 s' }],
  })
  expect(report).toMatchObject({
    passed: false,
    findings: [{ sentence: 'Step "song": It is black. (1 s) Make it again.' }],
  })
  expect([freeStepsWhy(report), freeStepsRemake(report, STEPS, 3)]).toEqual([undefined, undefined])
})

test.each([
  [STEPS, [{ position: 3, paid: true }]],
  [[icons('made'), icons('icons')], [{ position: 0, paid: true }]],
  [STEPS.toSpliced(3, 1), [{ position: 3, paid: false }]],
  [[step('text', 'ai')], []],
])('the free steps run before what is paid, or before the Checks (%#)', (steps, gates) => {
  expect(freeStepsGates(steps)).toEqual(gates)
})

test.each([
  [voice, 'voice'],
  [step('music', 'tool', { tool: 'elevenlabs', settings: { action: 'compose_music' } }), 'music'],
  [step('music', 'built_in', { settings: { action: 'library_music' } }), 'music'],
  [step('plates', 'tool', { tool: 'higgsfield' }), undefined],
  [step('text', 'ai'), undefined],
])('the sound of a step (%#)', (made, sound) => {
  expect(soundMadeBy(made)).toBe(sound)
})
