import { expect, test } from 'vitest'
import type { Step } from '../recipes/recipe.ts'
import { laterSteps, stepsThatFit } from './later-steps.ts'
import type { SavedStep } from './step-results.ts'

const KINDS = { script: 'ai', voice: 'tool', timings: 'built_in', visual: 'ai', plates: 'tool' } as const
type Id = keyof typeof KINDS
const IDS = ['script', 'voice', 'timings', 'visual', 'plates'] as const

const stepOf = (id: Id): Step => ({
  id,
  name: id,
  kind: KINDS[id],
  settings: {},
  reads: ['script/script.json'],
  writes: `${id}/${id}.json`,
})
const ordersOf = (id: string) => ({ jobs: [{ tool: 'elevenlabs', ids: { id }, credits: 2 }] })

/** How a computer whose files reach no storage leaves its steps online. */
function savedOf(id: Id, position: number): SavedStep {
  const isWritten = KINDS[id] === 'ai'
  return {
    step: id,
    position,
    savedAt: '',
    attempts: 1,
    creditsUsed: KINDS[id] === 'tool' ? 2 : 0,
    assets: [],
    files: [],
    ...(isWritten
      ? { state: 'done', error: null, text: {} }
      : { state: 'failed', error: 'The step did not finish.', text: null }),
    ...(KINDS[id] === 'tool' && { orders: ordersOf(id) }),
  }
}
const SAVED = IDS.map(savedOf)
const without = (id: Id) => SAVED.filter(({ step }) => step !== id)

test.each<[string, readonly Id[], readonly SavedStep[], object]>([
  ['all comes of the same', IDS, SAVED, { ordered: ['voice', 'timings', 'plates'], made: ['visual'] }],
  ['a text is written anew', IDS, without('visual'), { ordered: ['voice'], spent: 2 }],
  ['only the next step was ordered', IDS, SAVED.slice(0, 3), { ordered: ['voice'] }],
  ['nobody can collect the next step', IDS, without('voice'), { spent: 2 }],
  ['the Recipe moved the steps since', ['script', 'visual', 'voice'], SAVED.slice(0, 3), { spent: 2 }],
])('what was ordered fits as long as what comes before does: %s', (_, ids, saved, expected) => {
  const { made, ordered, spentBefore } = laterSteps(ids.map(stepOf), 1, saved, () => true)
  expect({
    made: made.map(({ step }) => step.id),
    ordered: Object.keys(ordered),
    spent: spentBefore.elevenlabs,
  }).toEqual({ made: [], ordered: [], spent: undefined, ...expected })
})

test.each<[string, Id, Partial<Step>, readonly string[]]>([
  ['collects what was ordered', 'voice', {}, ['timings', 'visual', 'plates']],
  ['is made by a Stand-in now', 'voice', { kind: 'built_in' }, []],
  ['speaks anew', 'timings', { settings: { action: 'chatterbox_voice' } }, []],
])('what comes after a step that %s', (_, changed, change, expected) => {
  const steps = IDS.map(id => ({ ...stepOf(id), ...(id === changed && change) }))
  const { made, ordered } = laterSteps(IDS.map(stepOf), 1, SAVED, () => true)
  const texts = made.map(({ step, fits }) => [step.id, { state: 'done', attempts: 1, fits }] as const)
  const journal = { steps: { ...ordered, ...Object.fromEntries(texts) } }
  expect(stepsThatFit(steps, journal, 1)).toEqual(expected)
})
