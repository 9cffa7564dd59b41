import { expect, test } from 'vitest'
import { checkAgainstSchema, parseStepSchema } from '../../recipes/answer-schema.ts'
import { checkLook, hebrewSaid, type LookOptions, lookSchema } from './look-verdicts.ts'

const look = {
  picture: new Map([['P1', 'No letters in the pictures.']]),
  script: new Map([
    ['S1', 'It tells one story.'],
    ['S2', 'It is easy to say.'],
  ]),
  narration: ['S2'],
}
const passed = { P1: { pass: true }, S1: { pass: true }, S2: { pass: true } }
const findings = (checks: object, options?: LookOptions) => {
  const read = checkLook({ checks: { ...passed, ...checks } }, look, options)
  return read.ok ? read.value : read.problems
}

test('the schema asks for a verdict on every point', () => {
  const schema = lookSchema(look)
  expect(parseStepSchema(schema).ok).toBe(true)
  expect(checkAgainstSchema({ checks: passed }, schema)).toEqual([])
  expect(
    checkAgainstSchema({ checks: { P1: { pass: true, area: 'left' }, S1: passed.S1 } }, schema),
  ).toHaveLength(2)
})

test('an answer without a verdict on a point is none', () => {
  expect(checkLook({ checks: { P1: { pass: true } } }, look)).toEqual({
    ok: false,
    problems: ['The look gave no answer for point S1.'],
  })
})

test.each<[string, object, object]>([
  [
    'of the picture',
    { P1: {} },
    {
      owner: 'layout',
      kind: 'must-fix',
      problem: 'Point P1 of the look failed: No letters in the pictures.',
    },
  ],
  [
    'of the words',
    { S1: {} },
    { owner: 'script', fix: 'Make the Post hold to point S1: It tells one story.' },
  ],
  ["that is the narration's", { S2: { owner: 'director' } }, { owner: 'narration' }],
  ['that the AI lays on the words', { P1: { owner: 'script' } }, { owner: 'script' }],
  ['in the timing', { P1: { area: 'timing', point: 'broken' } }, { kind: 'worth-knowing' }],
  ['in the voice', { P1: { area: 'voice' } }, { owner: 'narration', kind: 'worth-knowing' }],
  ['that is small', { P1: { minor: true, point: 'words' } }, { kind: 'worth-knowing' }],
  ['that is never small', { P1: { minor: true, point: 'broken' } }, { kind: 'must-fix', point: 'broken' }],
  ['that needs paint', { P1: { owner: 'director', repaint: true } }, { owner: 'plates' }],
])('a fail %s goes to whoever mends it', (_, checks, expected) => {
  expect(findings(checks)).toEqual([expect.objectContaining(expected)])
})

test('wrong captions go to the word timings when those are at fault', () => {
  const checks = { P1: { area: 'captions', repaint: true } }
  expect(findings(checks, { timingsCanChange: true })).toMatchObject([{ owner: 'timings' }])
  expect(findings(checks)).toMatchObject([{ owner: 'plates' }])
})

test('a wish for other captions is dropped, but not from a Lesson or a look at pictures', () => {
  const checks = { P1: { problem: 'The captions are big words.', fix: 'Show short sentences instead.' } }
  expect(findings(checks)).toEqual([])
  expect(findings(checks, { dropCaptionStyle: false })).toHaveLength(1)
  expect(findings({ P1: { ...checks.P1, minor: true } }, { lessons: new Map([['P1', 'x']]) })).toMatchObject([
    { kind: 'must-fix' },
  ])
})

test.each<[string, LookOptions, object]>([
  ['shots 2 and 4', { shotPlates: ['a', 'b', 'c', 'b'] }, { fix: 'Paint.', repaint: ['b'] }],
  ['shots 2 and 4', { shotPlates: ['a', 'b', 'c'] }, { fix: 'Paint.' }],
  [
    'shot 2',
    { shotPlates: ['a', 'b'], painters: new Map([[2, 'klein']]) },
    { fix: 'Paint.', repaint: ['b'] },
  ],
  [
    'shot 2',
    { shotPlates: ['a', 'b'], painters: new Map([[2, 'grok']]) },
    { fix: expect.stringMatching(/^Shot 2 was painted by Grok, .* The agent's fix was: Paint\.$/) },
  ],
])('the plates of %s are painted again when all may be', (where, options, expected) => {
  const [finding] = findings({ P1: { where, fix: 'Paint.', repaint: true } }, options)
  const { fix, repaint } = typeof finding === 'object' ? finding : {}
  expect({ fix, ...(repaint && { repaint }) }).toEqual(expected)
})

test.each([
  [{ problem: ' השמיים חתוכים ', where: 'בסוף' }, 'shot 3', { problem: 'השמיים חתוכים', where: 'בסוף' }],
  [{ problem: 'השמיים חתוכים', where: 'בסוף' }, undefined, { problem: 'השמיים חתוכים' }],
  [{ problem: 'Cut off' }, 'shot 3', undefined],
  [{ problem: 'א'.repeat(1001) }, 'shot 3', undefined],
])('the Hebrew %j of a fail in %s is kept when it is Hebrew', (he, where, expected) => {
  expect(hebrewSaid(he, where)).toEqual(expected)
})
