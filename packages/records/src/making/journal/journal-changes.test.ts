import { expect, test } from 'vitest'
import type { Fix } from '../../checks/fixes/check-fixes.ts'
import { COST_TOOLS, type CostTool } from '../../costs/cost-tools.ts'
import { spentOnTool } from '../paid/cost-approval.ts'
import {
  addFixSpent,
  aiUsagePauseDue,
  endAiUsagePause,
  firstUnfinishedStep,
  fixJudged,
  forgetLostOrder,
  forgetStepsAfter,
  keepAiUsagePause,
  keepFix,
  keepRecipeChange,
  makeAfreshAfter,
  remembering,
  sendBack,
  sendBackForRedo,
  startWaitingFix,
} from './journal-changes.ts'
import type { PaidJob } from './journal-entry.ts'
import type { WaitingFix } from './journal-fixes.ts'
import { repaintForStep } from './journal-notes.ts'
import { type JournalEntry, parseStepJournal, type StepJournal } from './step-journal.ts'

// A step may be called like something that every record inherits.
const STEPS = ['script', 'constructor', 'voice', 'plates', 'checks']
const FIX: Fix = { from: 'script', notes: {}, problems: [] }

function job(credits: number, lost?: true): PaidJob {
  return { tool: 'higgsfield', ids: { job_id: 'j' }, credits, ...(lost && { lost }) }
}

function done(...jobs: readonly PaidJob[]): JournalEntry {
  return { state: 'done', attempts: 1, jobs }
}

/** A source of numbers from 0 up to 1 that gives the same ones for the same seed. */
function seeded(seed: number): () => number {
  let state = seed
  return () => {
    state = (state * 48_271) % 2_147_483_647
    return state / 2_147_483_647
  }
}

/** A Post's life: its steps are run, pay, fail and are lost, and it is sent back in every way there is. */
function createLife(seed: number) {
  const random = seeded(seed)
  const below = (end: number) => Math.floor(random() * end)
  const maybe = () => random() < 0.5
  const oneOf = <Value>(values: readonly Value[]) => {
    const value = values[below(values.length)]
    if (value === undefined) throw new Error('Nothing to choose from')
    return value
  }
  const cents = new Map<CostTool, number>(COST_TOOLS.map(tool => [tool, 0]))
  let ids = 0

  function pay(): PaidJob {
    const tool = oneOf(COST_TOOLS)
    const price = below(5000)
    cents.set(tool, (cents.get(tool) ?? 0) + price)
    ids += 1
    return { tool, ids: { job_id: `${ids}` }, credits: price / 100, ...(maybe() && { lost: true }) }
  }

  function runStep(journal: StepJournal): StepJournal {
    const id = oneOf(STEPS)
    const before = Object.hasOwn(journal.steps, id) ? journal.steps[id] : undefined
    const jobs = [...(before?.jobs ?? []), ...Array.from({ length: below(3) }, pay)]
    const entry: JournalEntry = {
      state: oneOf(['running', 'done', 'failed']),
      attempts: (before?.attempts ?? 0) + 1,
      jobs,
      ...(maybe() && { ordering: { tool: oneOf(COST_TOOLS), balance: below(100) } }),
    }
    return { ...journal, steps: { ...journal.steps, [id]: entry } }
  }

  function fix(): Fix {
    const from = oneOf(STEPS)
    const keep = STEPS.filter(maybe)
    return {
      from,
      notes: { [oneOf(STEPS)]: 'Shorter, please.' },
      ...(keep.length > 0 && { keep }),
      problems: [{ check: 2, step: from, problem: 'It is long.', fix: 'Cut it.', point: 'story' }],
      ...(maybe() && { byPerson: true }),
    }
  }

  function waitingFix(): WaitingFix {
    return { id: `${below(3)}`, why: oneOf(['fix_cap', 'credit_cap']), voice: maybe(), fix: fix() }
  }

  const changes: readonly ((journal: StepJournal) => StepJournal)[] = [
    runStep,
    runStep,
    runStep,
    journal => forgetLostOrder(journal, oneOf(STEPS)),
    journal =>
      forgetStepsAfter(journal, STEPS, below(STEPS.length + 1) - 1, {
        keep: STEPS.filter(maybe),
        keepWaitingFix: maybe(),
      }),
    journal => sendBack(journal, STEPS, fix()),
    journal => sendBackForRedo(journal, STEPS, { ...fix(), redo: { id: `${ids}`, note: 'Warmer.' } }),
    journal => keepFix(journal, waitingFix()),
    journal => {
      const started = startWaitingFix(journal, STEPS, `${below(3)}`)
      return started.ok ? started.value : journal
    },
    journal => addFixSpent(journal, [{ round: 1, cost: { tool: oneOf(COST_TOOLS), amount: below(9) } }], 1),
    fixJudged,
    journal => keepRecipeChange(journal, { id: `${ids}`, why: 'It needs a new step.' }),
    journal => keepAiUsagePause(journal, { step: oneOf(STEPS), resumesAt: '2025-03-01T12:00:00Z' }),
    endAiUsagePause,
  ]
  return {
    change: (journal: StepJournal) => oneOf(changes)(journal),
    paid: () => COST_TOOLS.map(tool => (cents.get(tool) ?? 0) / 100),
  }
}

test('whatever becomes of a Post, all that it paid stays counted and its journal reads back', () => {
  for (let seed = 1; seed <= 40; seed += 1) {
    const life = createLife(seed)
    let journal: StepJournal = { steps: {} }
    for (let turn = 1; turn <= 100; turn += 1) {
      const at = `seed ${seed}, turn ${turn}`
      const written = JSON.stringify(journal)
      const changed = life.change(journal)
      expect(JSON.stringify(journal), at).toBe(written)
      expect(
        COST_TOOLS.map(tool => spentOnTool(changed, tool)),
        at,
      ).toEqual(life.paid())
      const read = parseStepJournal(JSON.parse(JSON.stringify(changed)))
      expect(read, at).toEqual({ ok: true, value: changed })
      journal = changed
    }
  }
})

test('what was paid is added up without errors of the sum, and never past what a file can hold', () => {
  const journal: StepJournal = { steps: {} }
  expect(remembering(journal, [done(job(0.1)), done(job(0.2))]).spentBefore).toEqual({ higgsfield: 0.3 })
  expect(remembering(journal, [done(job(0))]).spentBefore).toEqual({ higgsfield: 0 })
  expect(remembering(journal, [done()])).toBe(journal)
  const odd = { ...job(2), tool: 'constructor' }
  expect(remembering({ ...journal, spentBefore: {} }, [done(odd)]).spentBefore).toEqual({ constructor: 2 })
  const huge = remembering(journal, [done(job(Number.MAX_VALUE), job(Number.MAX_VALUE))])
  expect(parseStepJournal(JSON.parse(JSON.stringify(huge)))).toEqual({ ok: true, value: huge })
})

test('a Post sent back keeps what was spent and what it is told to keep, and nothing of the making before', () => {
  const journal: StepJournal = {
    steps: { script: done(), voice: done(job(3)), plates: done(job(4)) },
    fixes: [FIX],
    startedFix: 'f',
    repairs: [],
    fixSpent: { heygen: 1 },
    carriedOn: { steps: [], spent: {} },
    aiUsagePause: { step: 'script', resumesAt: '2025-03-01T12:00:00Z' },
    orderedAgain: 1,
    waitingRedo: { id: 'r', note: 'Warmer.', from: 'script' },
  }
  const fix = { ...FIX, keep: ['plates'] }
  const kept = {
    steps: { plates: done(job(4)) },
    fixes: [FIX, fix],
    spentBefore: { higgsfield: 3 },
    fixSpent: { heygen: 1 },
  }
  expect(sendBack(journal, STEPS, fix)).toStrictEqual({ ...kept, fixing: true, startedFix: 'f', repairs: [] })
  expect(sendBack(journal, STEPS, { ...fix, byPerson: true })).not.toHaveProperty('repairs')
  const redo = { ...fix, redo: { id: 'r', note: 'Warmer.' } }
  expect(sendBackForRedo(journal, STEPS, redo)).toStrictEqual({ ...kept, fixes: [FIX, redo] })
  expect(() => sendBack(journal, STEPS, { ...FIX, from: 'toString' })).toThrow(
    'Step "toString" is not one of the Recipe\'s steps, so the Post cannot be sent back to it.',
  )
})

test('only lost jobs and the order without an answer are forgotten to order again', () => {
  const ordering = { tool: 'higgsfield' }
  const journal: StepJournal = {
    steps: { plates: { ...done(job(1), job(2, true)), ordering }, voice: { ...done(), ordering } },
  }
  expect(forgetLostOrder(journal, 'plates')).toMatchObject({
    steps: { plates: done(job(1)) },
    spentBefore: { higgsfield: 2 },
  })
  expect(forgetLostOrder(journal, 'voice')).toStrictEqual({
    steps: { ...journal.steps, voice: { state: 'done', attempts: 1 } },
  })
  expect(forgetLostOrder(journal, 'constructor')).toBe(journal)
})

test('what a forgotten order may have cost is known for good, without the plates that were answered', () => {
  const plates = { tool: 'higgsfield', price: 1.5, plates: ['oven', 'door', 'hill'] }
  const oven = { ...job(1), ids: { job_id: 'a', plate: 'oven' } }
  const journal: StepJournal = {
    steps: {
      plates: { ...done(oven), ordering: plates },
      voice: { ...done(), ordering: { tool: 'elevenlabs', price: 14 } },
    },
  }
  const again = forgetLostOrder(forgetLostOrder(journal, 'plates'), 'voice')
  expect(sendBack(again, STEPS, FIX).perhapsSpent).toEqual({ higgsfield: 3, elevenlabs: 14 })
})

test('a person starts the fix that waits, and no other', () => {
  const steps = { script: done(), voice: done() }
  const waiting: StepJournal = { steps, waitingFix: { id: 'f', why: 'fix_cap', voice: false, fix: FIX } }
  const started = { steps: {}, fixes: [{ ...FIX, byPerson: true }], fixing: true, startedFix: 'f' }
  expect(startWaitingFix(waiting, STEPS, 'f')).toStrictEqual({ ok: true, value: started })
  expect(startWaitingFix(waiting, STEPS, 'g')).toEqual({ ok: false, rule: 'other_fix_waiting' })
  expect(startWaitingFix({ steps }, STEPS, 'f')).toEqual({ ok: false, rule: 'no_fix_waiting' })
  const again: StepJournal = { steps, startedFix: 'f' }
  expect(startWaitingFix(again, STEPS, 'f')).toEqual({ ok: true, value: again })
  const stopped: StepJournal = { steps, waitingFix: { id: 'f', why: 'credit_cap', voice: false, fix: FIX } }
  expect(startWaitingFix(stopped, STEPS, 'f')).toStrictEqual({
    ok: true,
    value: { steps, fixing: true, startedFix: 'f' },
  })
})

test('a making starts at the first step whose work is not there', () => {
  const journal: StepJournal = { steps: { script: done(), voice: done() } }
  expect(firstUnfinishedStep(['script', 'constructor'], journal, () => true)).toBe(1)
  expect(firstUnfinishedStep(['script', 'voice'], journal, id => id === 'voice')).toBe(0)
  expect(firstUnfinishedStep(['script', 'voice'], journal, () => true)).toBe(2)
})

test.each([
  ['2025-03-01T12:00:00Z', true],
  ['2025-03-01T12:00:01Z', false],
  ['soon', true],
])('at noon a pause for AI usage until %s is over: %s', (resumesAt, isOver) => {
  expect(aiUsagePauseDue({ step: 'script', resumesAt }, Date.parse('2025-03-01T12:00:00Z'))).toBe(isOver)
})

test.each([
  ['before it', 0, undefined],
  ['after it', 3, ['oven']],
])('a step paints only some plates again, unless a step %s was changed', (_, position, plates) => {
  const fix: Fix = { ...FIX, from: 'plates', repaint: ['oven'] }
  const changed = makeAfreshAfter({ steps: { plates: done() }, fixes: [FIX, fix] }, STEPS, position)
  expect(repaintForStep(changed, 'plates')).toEqual(plates)
  expect(changed.fixes).toHaveLength(2)
})
