import { expect, test } from 'vitest'
import type { StepTool } from '../addons/routing/step-tools.ts'
import { readBuildMadeFrom, readBuildRecord } from './build-folder.ts'
import {
  buildAskedOf,
  buildFixed,
  buildFolders,
  buildRecipeSave,
  buildResultOf,
  goodFirstTime,
  outOfTriesUnmetOf,
} from './build-result.ts'
import { DRAFT_BLUEPRINT, DRAFT_STEPS } from './fixtures/example-draft.ts'
import { withFreshTail } from './fresh-tail.ts'

const AT = '2025-03-01T12:00:00Z'
const COST_OK = { price: [], at: AT }

function repair(problem: string) {
  return {
    round: 1,
    finding: { check: 5, problem },
    way: 'agent',
    action: 'rewrote',
    step: 'cut',
    cost: { free: true },
  }
}
const madeTry = (n: number, ...problems: readonly string[]) => ({
  n,
  folder: `tries/${n}`,
  mustFix: 1,
  repaired: problems.map(repair),
})
const OUTCOME = {
  kind: 'closest',
  why: 'tries',
  winner: 3,
  folder: 'tries/3',
  reel: 'tries/3/out.mp4',
  full: 'not_needed',
  stillWrong: ['Dark', 'Late'],
  offered: [],
  aiSteps: 6,
  minutes: 9,
}
const BUILD = {
  build: 1,
  costOk: COST_OK,
  tries: [madeTry(1, 'Dark', 'Small'), madeTry(2, 'Slow'), madeTry(3, 'Odd')],
}

function recordOf(more: object = {}) {
  const read = readBuildRecord({ ...BUILD, outcome: OUTCOME, ...more })
  if (!read.ok) throw new Error(read.problems.join(' '))
  return read.value
}

test.each([
  { build: 2 },
  { costOk: {} },
  { tries: [{ n: 1 }] },
  { tries: [{ ...madeTry(1), look: {} }] },
  { tries: [{ ...madeTry(1), repaired: [{}] }] },
  { outcome: { ...OUTCOME, stillWrong: undefined } },
  { outcome: { ...OUTCOME, offered: [{ finding: {} }] } },
])('a damaged record is refused (%#)', damage => {
  expect(readBuildRecord({ ...BUILD, outcome: OUTCOME, ...damage })).toEqual({
    ok: false,
    problems: ["The Build's record is not { build: 1, costOk, tries }."],
  })
})

test('what was mended on the way is told, with what earlier changes mended first', () => {
  const earlier = { asked: [], fixed: [{ ...repair('First'), outcome: 'fixed' }] }
  const change = { change: 1, sentence: 'Slower', at: AT, parts: [], from: 'cut', keep: [], earlier }
  expect(buildFixed(recordOf({ change })).map(({ finding }) => finding.problem)).toEqual([
    'First',
    'Small',
    'Slow',
  ])
  expect(buildFixed(recordOf({ outcome: undefined }))).toEqual([])
})

test.each([
  ['the same of the same Part', { point: 'request', part: 'words' }, []],
  ['the same of the whole Post', { point: 'request' }, []],
  ['the same of another Part', { point: 'request', part: 'photos' }, ['Pure white']],
  ['something else', { point: 'words', part: 'words' }, ['Pure white']],
])('nothing was mended that the last look still fails in other words: %s', (_, finding, mended) => {
  const white = repair('Pure white')
  const found = { ...white.finding, point: 'request', where: 'Part "words" at 1 s' }
  const look = { findings: [{ kind: 'must-fix', problem: 'Still not cream', ...finding }] }
  const tries = [
    { ...madeTry(1), repaired: [{ ...white, finding: found }] },
    { ...madeTry(2), look },
  ]
  const record = recordOf({ tries, outcome: { ...OUTCOME, winner: 2, stillWrong: ['Still not cream'] } })
  expect(buildFixed(record).map(fixed => fixed.finding.problem)).toEqual(mended)
})

test('a result shows what is still wrong, whatever its try says', () => {
  const result = buildResultOf(recordOf(), 'p', () => undefined)
  expect(result).toMatchObject({ tries: 3, minutes: 9, changes: [] })
  expect(result).not.toHaveProperty('reel')
  expect(result?.stillWrongLines).toEqual([
    { check: 5, problem: 'Dark' },
    { check: 5, problem: 'Late' },
  ])
  const rhythm = [{ kind: 'must-fix', sentence: 'Too fast' }]
  const outcome = { ...OUTCOME, full: 'not_made', fullWhy: 'Signed out.' }
  const judged = recordOf({ tries: [{ ...madeTry(3), rhythm }], outcome })
  expect(buildResultOf(judged, 'p', path => path)).toMatchObject({
    reel: 'tries/3/out.mp4',
    freeDraft: true,
    stillWrongLines: [{ check: 3, problem: 'Too fast' }],
  })
})

test('once a result made in full is kept, no try is needed', () => {
  const record = recordOf({ outcome: { ...OUTCOME, folder: 'full' } })
  expect(buildFolders(record)?.losers).toHaveLength(3)
  expect(buildFolders(recordOf())?.losers).toEqual(['tries/1', 'tries/2'])
})

test('only a Build that passed at once was good the first time', () => {
  const passed = { tries: [madeTry(1)], outcome: { ...OUTCOME, kind: 'passed', why: undefined, winner: 1 } }
  expect(goodFirstTime(recordOf(passed))).toBe(true)
  expect(goodFirstTime(recordOf({ ...passed, take: { n: 1, id: 'slow' } }))).toBe(false)
  expect(goodFirstTime(recordOf())).toBe(false)
})

const WORDS = { prompt: 'Write.', schema: {} }
const TAIL = { words: WORDS, numbers: { seconds: 60 }, pictures: { words: WORDS, steps: () => [] } }

test('a fresh Recipe gets its Checks, words and upload beside what it drew', () => {
  const made = withFreshTail({ steps: DRAFT_STEPS }, TAIL)
  expect(made.steps.slice(-3).map(({ reads }) => reads)).toEqual([
    ['draw/out.mp4'],
    ['draw/measured-blueprint.json'],
    ['post_checks/report.json', 'draw/out.mp4', 'draw/cover.jpg', 'post_words/words.json'],
  ])
  const silent = { ...DRAFT_BLUEPRINT, parts: DRAFT_BLUEPRINT.parts.slice(0, -1) }
  const maySilent = [DRAFT_BLUEPRINT, silent].map(
    blueprint => withFreshTail({ steps: DRAFT_STEPS, blueprint }, TAIL).steps.at(-3)?.settings.silent,
  )
  expect(maySilent).toEqual([undefined, true])
  const named = DRAFT_STEPS.map(step => (step.id === 'lines' ? { ...step, name: 'Words' } : step))
  const names = withFreshTail({ steps: named }, TAIL).steps.map(({ name }) => name)
  expect(new Set(names).size).toBe(names.length)
  expect(withFreshTail(made, TAIL)).toBe(made)
  expect(() => withFreshTail({ steps: DRAFT_STEPS.slice(0, -1) }, TAIL)).toThrow(/ends with its Drawing/)
})

const START = {
  pageId: 'page',
  pipelineId: 'p',
  name: 'Tips',
  format: 'reel',
  example: 'story',
  goal: '',
  start: 'built_fresh',
  terms: { computer: 'graphics_card', price: [] },
  costOk: COST_OK,
  postKind: 'A recipe in one minute',
  asked: { summary: 'Cooks want short videos', topic: 'Cooking' },
}
const files = { id: 'files', name: 'Files', kind: 'built_in', reads: [], writes: 'files' }
const steps = [{ ...files, settings: { action: 'member_files', linked: 'videos' } }]

function madeFrom(start: object) {
  const read = readBuildMadeFrom({ build: 1, start: { ...START, ...start }, recipe: { steps }, by: 5 })
  if (!read.ok) throw new Error(read.problems.join(' '))
  return read.value
}

test('what a Build was made from reads without what does not read in it', () => {
  const read = madeFrom({ changes: 'Slower', more: 1 })
  expect(read).not.toHaveProperty('by')
  expect(read.start).toMatchObject({ name: 'Tips', more: 1, changes: undefined })
  expect(readBuildMadeFrom({ build: 1, start: { ...START, pipelineId: '../p' }, recipe: {} })).toEqual({
    ok: false,
    problems: ['What the Build was made from names no Page or Pipeline.'],
  })
})

test('a Recipe is saved as it was made, whatever its start says', () => {
  expect(buildRecipeSave(madeFrom({}), 4)).toMatchObject({
    basedOn: 4,
    start: 'built_fresh',
    alsoApplyTo: [],
  })
  expect(buildRecipeSave(madeFrom({ start: 'declined' }), 4)).not.toHaveProperty('start')
})

test("a Recipe without one of its Example's steps is saved without that step's tool", () => {
  const toolOf = (stepId: string): StepTool => ({
    ...{ stepId, step: 'voice', need: { words: 'A clear voice', hebrew: false }, reason: 'It is free.' },
    ...{ tool: 'kokoro', toolName: 'Kokoro', standIn: 'kokoro', standInName: 'Kokoro' },
    ...{ cost: 'free', by: 'vellora' },
  })
  const { start, recipe } = madeFrom({})
  const made = { start, recipe: { ...recipe, tools: [toolOf('files'), toolOf('music')] } }
  expect(buildRecipeSave(made, 4).tools).toEqual([toolOf('files')])
})

test('what could not be made is reported, but not when the Member stopped it', () => {
  const { start } = madeFrom({ start: 'adapted' })
  expect(outOfTriesUnmetOf(start, recordOf())).toMatchObject({
    kind: 'out_of_tries',
    example: 'story',
    topic: 'Cooking',
  })
  expect(outOfTriesUnmetOf(madeFrom({}).start, recordOf())).not.toHaveProperty('example')
  expect(outOfTriesUnmetOf(start, recordOf({ outcome: { ...OUTCOME, why: 'stopped' } }))).toBeUndefined()
})

test("a report never repeats the Member's words", () => {
  const said = 'make my grandmother famous all over town'
  expect(buildAskedOf({ summary: `They want to ${said}`, topic: 'Family' }, [said])).toBeUndefined()
  expect(buildAskedOf({ summary: 'A  family\nvideo', topic: 'Family' }, [said])).toEqual({
    summary: 'A family video',
    topic: 'Family',
  })
  expect(buildAskedOf({ topic: 'Family' }, [])).toBeUndefined()
})
