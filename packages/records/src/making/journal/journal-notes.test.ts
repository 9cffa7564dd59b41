import { expect, test } from 'vitest'
import type { Fix, FoundProblem } from '../../checks/fixes/check-fixes.ts'
import { fixNote } from '../../checks/fixes/fix-notes.ts'
import { keepsLastAnswers, noteForStep, repaintForStep } from './journal-notes.ts'

function fix(notes: Fix['notes'], more: Partial<Fix> = {}): Fix {
  return { from: 'script', notes, problems: [], ...more }
}

function problem(step: string, repaint?: readonly string[]): FoundProblem {
  return { check: 5, step, problem: 'A hand is missing.', fix: 'Paint it.', ...(repaint && { repaint }) }
}

const REDO = { redo: { id: 'r', note: 'Warmer.' } }

test.each([
  ['none, when nobody sent the Post back', [], undefined],
  ['none, when only an earlier fix has one', [fix({ script: 'A' }), fix({})], undefined],
  ['those of all rounds', [fix({ script: 'A' }), fix({}), fix({ script: 'B' })], 'A\n\nB'],
  [
    'those since the last Redo, its own too',
    [fix({ script: 'A' }), fix({ script: 'B' }, REDO), fix({ script: 'C' })],
    'B\n\nC',
  ],
])('the notes that a step is given are %s', (_, fixes, note) => {
  expect(noteForStep({ steps: {}, fixes }, 'script')).toBe(note)
})

test('what a Check finds again stands once, as it was measured last', () => {
  const found = (...problems: readonly string[]) => {
    const points = problems.map(said => ({ ...problem('script'), problem: said }))
    return fix({ script: fixNote(points) })
  }
  const fixes = [
    fix({ script: 'Warmer.' }, REDO),
    found('It is 7.7 s long.', 'It says "cheap".'),
    found('It is 7.2 s long.'),
    found('It is 7.1 s long.'),
  ]
  const note = noteForStep({ steps: {}, fixes }, 'script')
  expect(note?.match(/It is .* long|Warmer|cheap/g)).toEqual(['Warmer', 'cheap', 'It is 7.1 s long'])
  expect(note?.match(/The Checks/g)).toHaveLength(2)
})

test.each([
  ['nothing was sent back', [], true],
  ['a later step was asked', [fix({ plan: 'Calmer.' })], true],
  ['a step before them was found wanting', [fix({}, { problems: [problem('voice')] })], true],
  ['the Pipeline wants another Post', [fix({ script: 'A' }), fix({}, { byPerson: true })], false],
])('steps keep to their last answers or not, when %s', (_, fixes, keeps) => {
  expect(keepsLastAnswers({ steps: {}, fixes })).toBe(keeps)
})

test('a step called like what every record inherits has no note of its own', () => {
  expect(noteForStep({ steps: {}, fixes: [fix({})] }, 'constructor')).toBeUndefined()
})

test.each([
  ['its problems name', [problem('plates', ['b', 'a']), problem('plates', ['a', 'x'])], ['b', 'a']],
  ['a Redo names', [], ['a', 'b']],
  ['nothing names, when other problems name theirs', [problem('icons', ['a'])], undefined],
])('a step paints again the plates that %s', (_, problems, plates) => {
  const fixes = [fix({}, { from: 'plates', repaint: ['a', 'b'], problems })]
  expect(repaintForStep({ steps: {}, fixes }, 'plates')).toEqual(plates)
  expect(repaintForStep({ steps: {}, fixes }, 'voice')).toBeUndefined()
})
