import { expect, test } from 'vitest'
import { DEFAULT_CREDIT_CAPS } from '../costs/cost-tools.ts'
import type { Step } from '../recipes/recipe.ts'
import { UPLOAD_ACTION } from '../steps/upload-step.ts'
import { approvedAfterCarryOn, carriedOnOf, planCarryOn, readCarryOnPreview } from './carry-on.ts'
import type { SavedStep } from './step-results.ts'

const STEPS: readonly Step[] = [
  { id: 'script', name: 'Script', kind: 'ai', settings: {}, reads: [], writes: 'script/script.json' },
  {
    id: 'voice',
    name: 'Voice',
    kind: 'tool',
    tool: 'elevenlabs',
    settings: { action: 'text_to_speech' },
    reads: ['script/script.json'],
    writes: 'voice/voice.mp3',
  },
  {
    id: 'upload',
    name: 'Upload',
    kind: 'built_in',
    settings: { action: UPLOAD_ACTION },
    reads: ['voice/voice.mp3'],
    writes: 'upload/done.json',
  },
  {
    id: 'plates',
    name: 'Plates',
    kind: 'tool',
    tool: 'higgsfield',
    settings: { action: 'plates' },
    reads: [],
    writes: 'plates/a',
  },
]
const SAVED: readonly SavedStep[] = STEPS.map(({ id, kind, writes }, position) => ({
  step: id,
  savedAt: '2025-03-01T12:00:00Z',
  state: 'done',
  position,
  attempts: 1,
  creditsUsed: position * 0.1,
  error: null,
  text: kind === 'ai' ? {} : null,
  assets: [],
  files: kind === 'ai' ? [] : [{ path: writes, size: 1 }],
}))
const NOTHING = { available: false, reason: 'nothing_made' }

function savedWith(id: string, change: Partial<SavedStep>) {
  return SAVED.map(saved => (saved.step === id ? { ...saved, ...change } : saved))
}

test('a Post carries on from its first steps, up to the upload', () => {
  const plan = planCarryOn(STEPS, SAVED, () => true)
  expect(plan).toMatchObject({
    available: true,
    steps: [{ step: { id: 'script' } }, { position: 1, step: { id: 'voice', tool: 'elevenlabs' } }],
  })
})

test.each([
  ['nothing saved', []],
  ['a first step that failed', savedWith('script', { state: 'failed' })],
  ['a first step at another place', savedWith('script', { position: 1 })],
  ['an AI step without its text', savedWith('script', { text: null })],
])('there is nothing to carry on from with %s', (_, saved) => {
  expect(planCarryOn(STEPS, saved, () => true)).toEqual(NOTHING)
})

test.each([
  ['was deleted', SAVED, () => false],
  ['was never sent', savedWith('voice', { files: [] }), () => true],
])('a step whose file %s is named, with the steps before it', (_, saved, isOnline) => {
  expect(planCarryOn(STEPS, saved, isOnline)).toMatchObject({
    available: false,
    reason: 'files_not_online',
    step: 'Voice',
    before: [{ step: { id: 'script' } }],
  })
})

test('pictures that a built-in step had made count for the tool that made them', () => {
  const settings = { action: 'talking_icons', pictures: 'made' }
  const icons: Step = {
    id: 'plates',
    name: 'Icons',
    kind: 'built_in',
    settings,
    reads: [],
    writes: 'plates/a',
  }
  const plan = planCarryOn([icons], savedWith('plates', { position: 0, creditsUsed: 9 }), () => true)
  expect(plan.available && carriedOnOf(plan.steps).spent).toEqual({ higgsfield: 9 })
})

test('what the steps taken over spent counts for their tools', () => {
  const carried = [0.1, 0.2].map(creditsUsed => ({
    step: { id: `a${creditsUsed}`, name: 'A', tool: 'higgsfield' },
    creditsUsed,
  }))
  const canva = { step: { id: 'b', name: 'B', tool: 'canva' }, creditsUsed: 5 }
  expect(carriedOnOf([...carried, canva], { partial: true })).toEqual({
    steps: ['a0.1', 'a0.2', 'b'],
    spent: { higgsfield: 0.3 },
    partial: true,
  })
})

test('a carried-on Post may spend what is left to make, what was spent, and its fixes', () => {
  const carriedOn = { steps: ['voice'], spent: { elevenlabs: 900, higgsfield: 70 } }
  const asked = { steps: STEPS, carriedOn, creditCaps: { higgsfield: 200, heygen: 10 } }
  expect(approvedAfterCarryOn(asked)).toEqual({ higgsfield: 107.5, elevenlabs: 900 })
  expect(approvedAfterCarryOn({ ...asked, creditCaps: DEFAULT_CREDIT_CAPS })).toEqual({
    higgsfield: 70,
    elevenlabs: 900,
  })
  expect(approvedAfterCarryOn({ ...asked, fixCap: 'small', extras: { heygen: 1 } })).toEqual({
    higgsfield: 115,
    elevenlabs: 1120,
    heygen: 1,
  })
})

const STEP = { step: { id: 'a', name: 'A', tool: '' }, creditsUsed: 1 }

test.each<[unknown, object]>([
  [
    { available: true, steps: [STEP] },
    { ok: true, value: { available: true, steps: [{ step: { id: 'a', name: 'A' }, creditsUsed: 1 }] } },
  ],
  [NOTHING, { ok: true, value: NOTHING }],
  [undefined, { problems: [expect.stringMatching(/whether the Post can be carried on/)] }],
  [
    { available: false, reason: 'files_not_online' },
    { problems: [expect.stringMatching(/does not say why/)] },
  ],
  [{ available: true, steps: [] }, { problems: [expect.stringMatching(/lists no step/)] }],
  [
    { available: true, steps: [STEP, { ...STEP, creditsUsed: -1 }] },
    { problems: [expect.stringMatching(/a step it does not describe/)] },
  ],
])('the preview %j is read', (carryOn, read) => {
  expect(readCarryOnPreview({ carryOn })).toMatchObject(read)
})
