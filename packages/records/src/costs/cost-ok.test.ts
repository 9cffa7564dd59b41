import { expect, test } from 'vitest'
import { addWords, spokenIn } from '../core/words.ts'
import { costOk } from './cost-ok.ts'
import { costMoney, costNumber, costQuantity, firstUseDownloadsLine } from './cost-words.ts'
import { heygenSecondsOf } from './heygen-price.ts'
import { type PricedStep, paidStepsAfter, paidStepsOf } from './paid-steps.ts'

let made = 0
function toolStep(tool: string, settings: PricedStep['settings'] = {}): PricedStep {
  made += 1
  return { id: `step${made}`, name: 'Step', kind: 'tool', tool, settings }
}
const plates = () => toolStep('higgsfield', { action: 'plates' })
const amountsOf = (steps: readonly PricedStep[]) =>
  costOk(paidStepsOf(steps), {}).lines.map(line => line.amount)

test('the steps of a tool share its Credit cap, in their order', () => {
  const steps = [plates(), plates(), plates(), plates()]
  expect(amountsOf(steps)).toEqual(['37.5 credits', '37.5 credits', 'up to 5 credits', 'up to 0 credits'])
  expect(amountsOf([1, 2, 3].map(() => toolStep('heygen')))).toEqual([
    'about $4.83',
    'about $4.83',
    'up to $0.34',
  ])
  expect(costOk(paidStepsOf(steps), {}).totals).toMatchObject([{ need: 80, amount: 'up to 80 credits' }])
})

test.each([
  [toolStep('higgsfield', { action: 'plate' }), '1 plate', 1.5],
  [
    toolStep('higgsfield', { action: 'plates', model: 'flux_2', variant: 'pro', aspect_ratio: '9:16' }),
    '25 plates, FLUX.2 pro at 9:16',
    37.5,
  ],
  [toolStep('elevenlabs', { action: 'text_to_speech' }), 'Narration, about 1,100 credits', 1100],
  [toolStep('heygen', { seconds: -3 }), 'A presenter video of about 60 seconds', 4.83],
  [toolStep('heygen', { seconds: 1 }), 'A presenter video of about 1 second', 0.0805],
  [
    { id: 'icons', name: 'Icons', kind: 'built_in', settings: { action: 'talking_icons', pictures: 'made' } },
    '6 3D pictures, FLUX.2 pro at 1:1',
    9,
  ],
])('%# a paid step is offered as %s', (step, job, amount) => {
  expect(paidStepsOf([step])).toMatchObject([{ job, amount }])
})

test('free steps cost nothing, and a step without a price gives no list at all', () => {
  const free = { id: 'cut', name: 'Cut', kind: 'built_in', settings: {} }
  expect(paidStepsOf([free, toolStep('grok'), toolStep('canva')])).toEqual([])
  expect(() => paidStepsOf([plates(), toolStep('higgsfield', { action: 'film' })])).toThrow(
    'The step "Step" (higgsfield, film) is one Vellora cannot put a price on yet.',
  )
})

test('what is spent already comes off the Credit cap, also when a cap is left open', () => {
  const steps = [plates(), plates()]
  const finished = { ids: [steps[0]?.id ?? ''], spent: { higgsfield: 70 } }
  expect(paidStepsAfter(steps, finished, undefined, { higgsfield: undefined })).toMatchObject([
    { amount: 10, kind: 'up_to' },
  ])
  expect(paidStepsAfter(steps, { ...finished, spent: { higgsfield: 90 } })).toMatchObject([{ amount: 0 }])
})

test('a balance that does not reach says what is missing, an unknown one never does', () => {
  const paid = paidStepsOf([plates(), toolStep('elevenlabs', { action: 'compose_music' })])
  const short = costOk(paid, { higgsfield: 37.49 }, [], {}, 'turn Autopilot on')
  expect(short).toMatchObject({
    lines: [{ balance: 'balance 37.49' }, { balance: 'balance not shown by ElevenLabs' }],
    shortfalls: [
      {
        tool: 'higgsfield',
        lead: 'Higgsfield balance is too low.',
        rest: 'This Post needs 37.5 credits and you have 37.49. Top up on Higgsfield, then turn Autopilot on.',
      },
    ],
    canOk: false,
    okLabel: 'Top up first',
  })
  expect(costOk(paid, { higgsfield: 37.4999999 }).canOk).toBe(true)
})

test('a receipt without paid steps names the free ones, in the words language', () => {
  addWords('he', { 'Recipe step · Cut': 'עריכה' })
  expect(costOk([], {}, [], { free: ['Cut', 'constructor'] })).toMatchObject({
    free: { title: 'Every step', steps: 'Cut, constructor' },
    totals: [],
    okLabel: 'OK, pick up',
  })
  expect(spokenIn('he', () => costOk([], {}, [], { free: ['Cut'] }).free?.steps)).toBe('עריכה')
})

test('amounts are written with separators and no more digits than they need', () => {
  expect([1100, 37.5, 1.005, 0.1 + 0.2].map(costNumber)).toEqual(['1,100', '37.5', '1.01', '0.3'])
  expect([10, 1000, 4.83, 1234.5].map(costMoney)).toEqual(['$10', '$1,000', '$4.83', '$1,234.50'])
})

test('downloads are named with their sizes', () => {
  const kit = { name: 'Voice', bytes: 300_000 }
  const large = { name: 'Film', bytes: 600_000_000 }
  expect(firstUseDownloadsLine([])).toBeNull()
  expect(firstUseDownloadsLine([kit])).toBe('Downloads once on this computer: Voice 1 MB.')
  expect(firstUseDownloadsLine([large, large])).toBe(
    'Downloads 1.2 GB once on this computer: Film 600 MB, Film 600 MB.',
  )
})

test("a script's length is guessed from its words", () => {
  expect(['', 'one two  three\nfour five six'].map(heygenSecondsOf)).toEqual([1, 3])
})

test.each([
  [1, '1 credit'],
  [1.001, '1 credit'],
  [1.5, '1.5 credits'],
])('%d is worded "%s"', (amount, words) => {
  expect(costQuantity('higgsfield', amount)).toBe(words)
})
