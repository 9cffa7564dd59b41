import { expect, test } from 'vitest'
import type { ExampleId } from '../../recipes/examples.ts'
import {
  type ExampleAnswer,
  type FitAnswer,
  type FitChange,
  type RequestPart,
  readFitReply,
} from './fit-answer.ts'
import { fitTest } from './fit-test.ts'

const footage: RequestPart = { kind: 'footage', what: 'videos', from: 'member', point: true, cannot: false }
const song: RequestPart = { kind: 'sound', what: 'a song', from: 'member', point: false, cannot: false }
const scene: RequestPart = { kind: 'scene', what: 'a bear', from: 'vellora', point: false, cannot: false }

function judged(example: ExampleId, more: Partial<ExampleAnswer> = {}): ExampleAnswer {
  return { example, for: 'yes', notFor: 'no', files: 'yes', changes: [], ...more }
}

function answer(more: Partial<FitAnswer>): FitAnswer {
  return { refused: [], parts: [footage, song], namesKind: true, examples: [], ...more }
}

function changes(...kinds: readonly FitChange['change'][]): readonly FitChange[] {
  return kinds.map(change => ({ change, what: 'something' }))
}

test.each([
  [{}, 'passes'],
  [{ for: 'unsure' }, 'unsure'],
  [{ for: 'no' }, 'for_line_not_true'],
  [{ notFor: 'yes' }, 'not_for_line_true'],
  [{ files: 'no' }, 'passes'],
  [{ changes: changes('add', 'drop', 'swap') }, 'passes'],
  [{ changes: changes('style', 'style', 'style', 'add', 'drop') }, 'passes'],
  [{ changes: changes('style', 'add', 'drop', 'swap') }, 'too_many_changes'],
] as const)('an Example of which %j is true: %s', (said, why) => {
  expect(fitTest(answer({ examples: [judged('story', said)] }), { offered: ['story'] })).toMatchObject({
    verdicts: [{ why, passes: why === 'passes' }],
  })
})

test.each([
  ['yes', 'passes'],
  ['no', 'files_not_exact'],
  ['unsure', 'unsure'],
] as const)('files decide when no kind of Post is named: %s', (files, why) => {
  const fit = fitTest(answer({ namesKind: false, examples: [judged('story', { files })] }), {
    offered: ['story'],
  })
  expect(fit).toMatchObject({ verdicts: [{ why }] })
})

test.each([
  [
    [judged('story'), judged('talking', { changes: changes('add') })],
    { start: 'as_it_is', example: 'story' },
  ],
  [
    [judged('story', { changes: changes('add', 'drop') }), judged('talking', { changes: changes('style') })],
    { start: 'adapted', example: 'talking', changes: changes('style') },
  ],
  [[judged('story'), judged('talking')], { start: 'built_fresh', why: 'tie' }],
  [[judged('story', { for: 'no' })], { start: 'built_fresh', why: 'none_passes' }],
  [[judged('kinetic')], { start: 'built_fresh', why: 'none_passes' }],
] as const)('the best of the offered Examples decides (%#)', (examples, expected) => {
  expect(fitTest(answer({ examples }), { offered: ['story', 'talking'] })).toMatchObject(expected)
})

test('a video that the Member likes is always followed fresh', () => {
  expect(fitTest(answer({ examples: [judged('story')] }), { reading: {} })).toMatchObject({
    start: 'built_fresh',
    why: 'from_video',
  })
})

test.each([
  ['a rule that there is not', [{ rule: 'other' }], [footage], 'made'],
  ['a person, in the whole request', [{ rule: 'real_person' }], [footage, song], 'whole'],
  ['a person, as the point', [{ rule: 'real_person', part: 0 }], [footage, song], 'whole'],
  ['a person, beside the point', [{ rule: 'real_person', part: 1 }], [footage, scene], 'part'],
  ['a song, beside the point', [{ rule: 'no_rights', part: 1 }], [footage, song], 'part'],
  [
    'the song that it is all about, with something to see',
    [{ rule: 'no_rights' }],
    [
      { ...footage, point: false },
      { ...song, point: true },
    ],
    'part',
  ],
  [
    'the song that it is all about, with nothing to see',
    [{ rule: 'no_rights' }],
    [
      { ...footage, point: false, cannot: true },
      { ...song, point: true },
    ],
    'whole',
  ],
  ['a drawing that it is all about', [{ rule: 'no_rights' }], [{ ...scene, point: true }, song], 'whole'],
  ['material of no Part', [{ rule: 'no_rights' }], [song], 'whole'],
  [
    'every Part',
    [
      { rule: 'no_rights', part: 0 },
      { rule: 'no_rights', part: 1 },
    ],
    [song, scene],
    'whole',
  ],
] as const)('a refusal of %s', (_, refused, parts, expected) => {
  const fit = fitTest(answer({ refused, parts }))
  const declined = fit.start === 'declined' ? (fit.whole ? 'whole' : 'part') : 'made'
  expect(declined).toBe(expected)
})

test('what is left after a refusal is fitted without it', () => {
  const fit = fitTest(answer({ refused: [{ rule: 'no_rights', part: 1 }], examples: [judged('story')] }))
  expect(fit).toHaveProperty('then.start', 'as_it_is')
  expect(fit).toHaveProperty('then.parts', [footage])
})

function reply(said: object): string {
  return `Here: <vellora-fit>\`\`\`json\n${JSON.stringify(said)}\n\`\`\`</vellora-fit> <vellora-fit>{}</vellora-fit>`
}

const said = { parts: [{ kind: 'footage', what: ' my\nvideos ', from: 'member' }], namesKind: true }

test('an answer is read without what it says wrongly of the Examples', () => {
  const examples = [
    { example: 'gone', for: 'yes' },
    { example: 'story', for: 'yes', notFor: 'maybe', files: 'no', changes: [{ change: 'add' }] },
    { example: 'story', for: 'no' },
    { example: 'talking', for: 'yes', notFor: 'no', files: 'no', changes: [{ change: 'paint' }] },
  ]
  expect(readFitReply(reply({ ...said, examples, refused: [{ rule: 'no_rights', part: null }] }))).toEqual({
    ok: true,
    value: {
      refused: [{ rule: 'no_rights' }],
      parts: [{ kind: 'footage', what: 'my videos', from: 'member', point: false, cannot: false }],
      namesKind: true,
      examples: [
        {
          example: 'story',
          for: 'yes',
          notFor: 'unsure',
          files: 'no',
          changes: [{ change: 'add', what: '' }],
        },
        { example: 'talking', for: 'unsure', notFor: 'no', files: 'no', changes: [] },
      ],
    },
  })
})

test.each([
  ['Hello', ['The reply holds no fit block.']],
  ['<vellora-fit>{', ['The reply stopped before its fit block was finished.']],
  ['<vellora-fit>{</vellora-fit>', ['The fit block is not JSON.']],
  ['<vellora-fit>[]</vellora-fit>', ['The answer is not an object.']],
  [
    reply({ parts: [], refused: {} }),
    [
      'The answer writes the request as no Parts.',
      'refused is not a list.',
      'The answer does not say whether the request names a kind of Post (namesKind).',
    ],
  ],
  [
    reply({
      ...said,
      parts: new Array(13).fill(said.parts[0]),
      refused: [{ rule: 'no_rights', part: 0 }, {}],
    }),
    [
      'The answer writes the request as more than 12 Parts.',
      'The refusal no_rights names a Part there is not.',
      'A refusal names no rule.',
    ],
  ],
  [
    reply({ ...said, parts: [1, { kind: 'footage', what: 'a' }, { kind: 'film' }] }),
    [
      'Part 0 is not an object.',
      'Part 1 does not say whether the Member or Vellora gives it.',
      'Part 2 has no kind: one of footage, pictures, scene, words, sound.',
    ],
  ],
])('the reply %j names what is wrong', (text, problems) => {
  expect(readFitReply(text)).toEqual({ ok: false, problems })
})
