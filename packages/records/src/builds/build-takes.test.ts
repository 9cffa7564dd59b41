import { expect, test } from 'vitest'
import type { BlueprintPart } from '../blueprint/blueprint.ts'
import {
  isTakeChange,
  pickableTakes,
  planTakes,
  readTakesRecord,
  recipeAsPicked,
  recipeOfTake,
  type TakeId,
  takeChange,
  takesTerms,
} from './build-takes.ts'
import { DRAFT_BLUEPRINT, DRAFT_STEPS } from './fixtures/example-draft.ts'

const caption: BlueprintPart = { id: 'caption', kind: 'words', from: { step: 'lines' }, items: [] }
const shots: BlueprintPart = { id: 'shots', kind: 'footage', from: { step: 'cut' } }
const logo: BlueprintPart = { id: 'logo', kind: 'pictures', from: { linked: 'logo' }, items: [] }

function takesOf(...parts: readonly BlueprintPart[]) {
  return planTakes({ steps: DRAFT_STEPS, blueprint: { ...DRAFT_BLUEPRINT, parts } })
}

test('three takes change how the footage is cut and where the words stand', () => {
  const plans = takesOf(shots, caption)
  expect(plans).toMatchObject([
    {
      n: 1,
      id: 'slow',
      levers: ['footage', 'words'],
      parts: ['shots', 'caption'],
      fix: { from: 'cut' },
      ai: 2,
    },
    { n: 2, id: 'beat' },
    { n: 3, id: 'close' },
  ])
  const notes = Object.values(plans[1]?.fix.notes ?? {})
  expect(notes).toHaveLength(2)
  expect(new Set(notes).size).toBe(1)
  expect(notes[0]).toContain(
    '\n- Cut it quickly, with a cut on each beat of the music.\n- Put the words in the middle',
  )
})

test('each take puts the words where it says, and none is offered whose drawing cannot', () => {
  const words: BlueprintPart = { ...caption, items: [{ text: 'Rise early' }] }
  const draft = { steps: DRAFT_STEPS, blueprint: { ...DRAFT_BLUEPRINT, parts: [words] } }
  const zones = planTakes(draft).map(plan => recipeOfTake(draft, plan).blueprint.parts[0])
  expect(zones).toMatchObject([{ zone: 'lower' }, { zone: 'middle' }, { zone: 'upper' }])
  const steps = DRAFT_STEPS.map(step => (step.id === 'draw' ? { ...step, settings: {} } : step))
  expect(planTakes({ ...draft, steps })).toEqual([])
})

test("a take leaves alone what is the Member's own", () => {
  expect(takesOf(logo, caption).map(({ levers }) => levers)).toEqual([['words'], ['words'], ['words']])
  expect(takesOf(logo)).toEqual([])
})

test('a picked take is a change that is known again, and does to a Recipe what the take did', () => {
  const change = takeChange({ id: 'close' }, ['words'])
  expect(change).toBe('The Member picked the take "Up close": Put the words at the top of the screen.')
  expect(isTakeChange(change)).toBe(true)
  expect(isTakeChange('The Member picked the take that is slow')).toBe(false)

  const words: BlueprintPart = { ...caption, items: [{ text: 'Rise early' }] }
  const draft = { steps: DRAFT_STEPS, blueprint: { ...DRAFT_BLUEPRINT, parts: [words] } }
  const picked = recipeAsPicked(draft, { changes: ['Warmer', change] })
  expect(picked).toEqual(recipeOfTake(draft, { id: 'close', levers: ['words'] }))
  expect(recipeAsPicked(picked, { changes: [change] })).toBe(picked)
  expect(recipeAsPicked(draft, { changes: ['Put the words at the top of the screen.'] })).toBe(draft)
})

test('what only the AI can cut stays asked of it, until another take is picked', () => {
  const steps = DRAFT_STEPS.map(step => (step.id === 'cut' ? { ...step, prompt: 'Cut the footage.' } : step))
  const draft = { steps, blueprint: { ...DRAFT_BLUEPRINT, parts: [shots, caption] } }
  const promptOf = (changes: readonly string[]) =>
    recipeAsPicked(draft, { changes }).steps.find(({ id }) => id === 'cut')?.prompt
  const picked = (id: TakeId) => takeChange({ id }, ['footage'])
  const promptAfter = (...ids: readonly TakeId[]) => promptOf(ids.map(picked))
  expect(promptAfter('close')).toMatch(/^Cut the footage\.\n\n.*: Choose close shots of faces and hands/)
  expect(promptAfter('close', 'slow')).toBe(promptAfter('slow'))
  expect(promptOf(['Cut it faster.', picked('slow')])).toBe(promptAfter('slow'))
  expect(promptOf([picked('slow'), 'Cut it faster.'])).toMatch(
    / says otherwise is newer, and goes before this\.$/,
  )
})

test('no take promises shots that nobody chooses', () => {
  const music: BlueprintPart = { id: 'song', kind: 'sound', role: 'music', from: { linked: 'music' } }
  const cut: BlueprintPart = {
    id: 'clips',
    kind: 'footage',
    from: { linked: 'clips' },
    items: { rule: 'beat_cut', to: 'song' },
  }
  expect(takesOf(cut, caption, music).map(({ levers }) => levers)).toEqual([
    ['footage', 'words'],
    ['footage', 'words'],
    ['words'],
  ])
})

test('the takes are told with what a Build uses after them', () => {
  expect(takesTerms([{ ai: 2 }, { ai: 2 }, { ai: 2 }], 'graphics_card').planPosts).toBe(4)
  expect(takesTerms([], 'no_graphics_card').planPosts).toBe(2)
})

const take = (n: number, more: object = {}) => ({ n, id: 'slow', folder: `takes/${n}`, ...more })
const RECORD = { takes: 1, costOk: { price: [], at: '2025-03-01T12:00:00Z' }, base: 'tries/1' }

test('the takes that were made can be picked once', () => {
  const made = [take(3), take(1), take(2, { broken: 'No step' })]
  const record = readTakesRecord({ ...RECORD, made })
  expect(record.ok && pickableTakes(record.value).map(({ n }) => n)).toEqual([1, 3])
  const picked = readTakesRecord({ ...RECORD, made, picked: 1 })
  expect(picked.ok && pickableTakes(picked.value)).toEqual([])
})

test.each([
  [{ ...RECORD, made: [take(1, { id: 'odd' })] }, 'A take in the record is not { n, id, folder }.'],
  [{ ...RECORD, made: {} }, "The takes' record is not { takes: 1, costOk, base, made }."],
])('a damaged record is refused (%#)', (record, problem) => {
  expect(readTakesRecord(record)).toEqual({ ok: false, problems: [problem] })
})
