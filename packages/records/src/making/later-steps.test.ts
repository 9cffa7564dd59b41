import { expect, test } from 'vitest'
import type { Step } from '../recipes/recipe.ts'
import { laterSteps, laterStepsThatFit } from './later-steps.ts'
import type { SavedStep } from './step-results.ts'

const KINDS = {
  script: 'ai',
  voice: 'tool',
  timings: 'built_in',
  visual: 'ai',
  plates: 'tool',
  presenter: 'tool',
} as const
type Id = keyof typeof KINDS
const IDS = ['script', 'voice', 'timings', 'visual', 'plates', 'presenter'] as const
const READS: Readonly<Record<Id, Id>> = {
  script: 'script',
  voice: 'script',
  timings: 'voice',
  visual: 'timings',
  plates: 'visual',
  presenter: 'script',
}

const stepOf = (id: Id): Step => ({
  id,
  name: id,
  kind: KINDS[id],
  settings: {},
  reads: [`${READS[id]}/${READS[id]}.json`],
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
const STEPS = IDS.map(stepOf)
const SAVED = IDS.map(savedOf)
const without = (id: Id) => SAVED.filter(({ step }) => step !== id)

test.each<[string, readonly Step[], readonly SavedStep[], object]>([
  [
    'all comes of the same',
    STEPS,
    SAVED,
    { ordered: ['voice', 'timings', 'plates', 'presenter'], made: ['visual'] },
  ],
  [
    'a text is written anew',
    STEPS,
    without('visual'),
    { ordered: ['voice', 'timings', 'presenter'], spent: 2 },
  ],
  [
    'what was ordered from a voice that may have to be ordered again',
    STEPS.map(step => (step.id === 'presenter' ? { ...step, reads: ['voice/voice.json'] } : step)),
    without('visual'),
    { ordered: ['voice'], spent: 4 },
  ],
  ['only the next step was ordered', STEPS, SAVED.slice(0, 3), { ordered: ['voice'] }],
  ['nobody can collect the next step', STEPS, without('voice'), { ordered: ['presenter'], spent: 2 }],
  [
    'code that reads nothing may choose something else',
    STEPS.map(step => (step.id === 'timings' ? { ...step, reads: [] } : step)),
    SAVED,
    { ordered: ['voice', 'presenter'], spent: 2 },
  ],
  [
    'the Recipe moved the steps since',
    (['script', 'visual', 'voice'] as const).map(stepOf),
    SAVED.slice(0, 3),
    { spent: 2 },
  ],
])('what was ordered fits as long as what it comes of does: %s', (_, steps, saved, expected) => {
  const { made, ordered, spentBefore } = laterSteps(steps, 1, saved, () => true)
  expect({
    made: made.map(({ step }) => step.id),
    ordered: Object.keys(ordered),
    spent: spentBefore.elevenlabs,
  }).toEqual({ made: [], ordered: [], spent: undefined, ...expected })
})

test.each<[string, Id, Partial<Step>, readonly string[], number]>([
  ['collects what was ordered', 'voice', {}, ['timings', 'visual', 'plates', 'presenter'], 6],
  ['is made by a Stand-in now', 'voice', { kind: 'built_in' }, ['presenter'], 1],
  ['speaks anew', 'timings', { settings: { action: 'chatterbox_voice' } }, ['presenter'], 2],
])('what comes after a step that %s', (_, changed, change, ids, anewFrom) => {
  const steps = STEPS.map(step => ({ ...step, ...(step.id === changed && change) }))
  const { made, ordered } = laterSteps(STEPS, 1, SAVED, () => true)
  const texts = made.map(({ step, fits }) => [step.id, { state: 'done', attempts: 1, fits }] as const)
  const journal = { steps: { ...ordered, ...Object.fromEntries(texts) } }
  expect(laterStepsThatFit(steps, journal, 1)).toEqual({ ids, anewFrom })
})
