/*
 * Runs whole plans through `visualScriptFile` and checks which lines each shot gets, where shots
 * are cut, how figures are limited and what the painter is told. The cases share one small set of
 * rules, to which the last test adds a cast.
 */
import { expect, test } from 'vitest'
import { visualScriptFile } from './visual-script.ts'

/**
 * A shot under 2 seconds is joined to a neighbour, the last one runs 1 second past the voice, and
 * cuts fall on thirtieths of a second.
 */
const rules = {
  life: ['dust', 'steam', 'snow'],
  poses: ['stand', 'sit', 'walk'],
  accents: ['top', 'hat'],
  stillNext: { stand: 'sit' },
  tail: 1,
  minShot: 2,
  fps: 30,
  plates: { prompt: 'Paint {place} as {style}.', style: 'oil' },
}

/** Sentences that start at these seconds; the voice ends at the last one. */
function narrated(...seconds: readonly number[]) {
  const starts = seconds.slice(0, -1)
  const sentences = starts.map((_, index) => `Line ${index + 1}.`)
  return { sentences, keep: [...starts.keys()], starts, duration: seconds.at(-1) ?? 0 }
}

/**
 * Seven lines of 5 seconds each, so 8 and 9 are beyond the script.
 */
const everyFive = narrated(0, 5, 10, 15, 20, 25, 30, 35)

test.each([
  [
    [[1, 2, 3], [2, '5'], [9]],
    [
      [1, 2, 3],
      [4, 5, 6, 7],
    ],
  ],
  [
    [[1, 3], [2], [], [2, 4.5, -1, 'x', 4]],
    [
      [1, 2, 3],
      [4, 5, 6, 7],
    ],
  ],
  [[[7, 2]], [[1, 2, 3, 4, 5, 6, 7]]],
])('of the planned lines %j every shot has %j', (planned, lines) => {
  const { shots } = visualScriptFile({ shots: planned.map(each => ({ lines: each })) }, everyFive, rules)
  expect(shots.map(shot => shot.lines)).toEqual(lines)
})

test.each([[undefined], [{ shots: [{ lines: [0, 8] }, 7] }]])('the plan %j covers no line', plan => {
  expect(() => visualScriptFile(plan, everyFive, rules)).toThrow(
    new Error('got a plan with no shot that covers a line of the script.'),
  )
})

// In the first case c lasts 1 second and joins b, then a lasts 1.5 and joins that under b's plan.
// In the third, 5.1 - 3.1 falls just below 2 in floating point and passes because lengths are
// rounded to milliseconds. In the fourth, 2.35 × 30 is 70.5, which rounds to the even frame 70, or
// 2.333 seconds.
test.each([
  ['the last joins the one before, then the first the second', [0, 1.5, 5.5, 5.5], [['b', 0, 6.5]]],
  ['a short first one takes the plan of the second', [0, 1, 3], [['b', 0, 4]]],
  [
    'one that is just long enough stays',
    [0, 3.1, 5.1, 9],
    [
      ['a', 0, 3.1],
      ['b', 3.1, 5.1],
      ['c', 5.1, 10],
    ],
  ],
  [
    'each shot ends on a whole frame, where the next one starts',
    [0, 2.35, 6, 8],
    [
      ['a', 0, 2.333],
      ['b', 2.333, 6],
      ['c', 6, 9],
    ],
  ],
])('short shots: %s', (_, seconds, expected) => {
  const planned = ['a', 'b', 'c'].map((place, index) => ({ place, lines: [index + 1] }))
  const { shots } = visualScriptFile({ shots: planned }, narrated(...seconds), rules)
  expect(shots.map(({ place, start, end }) => [place, start, end])).toEqual(expected)
  // Neighbours round the same cut, so their frames add up without gap or overlap.
  expect(shots.reduce((sum, { frames }) => sum + frames, 0)).toBe(Math.round((shots.at(-1)?.end ?? 0) * 30))
})

test('a pause is no line, but the line after it keeps its own start', () => {
  const narration = { sentences: ['One.', '…', 'Two.'], keep: [0, 2], starts: [0, 3, 4], duration: 9 }
  const { shots } = visualScriptFile({ shots: [{ lines: [1] }, { lines: [2] }] }, narration, rules)
  expect(shots.map(({ text, start }) => [text, start])).toEqual([
    ['One.', 0],
    ['Two.', 4],
  ])
})

test('a figure is held to what can be drawn', () => {
  // 'constructor' is a key that plain objects inherit, not a listed pose, so it becomes 'stand',
  // and then 'sit' follows because this figure does not walk. The unknown crown is dropped before
  // the cut to four accents, and the hat stays without its unusable colour.
  const figures = [
    { role: '🙂'.repeat(61), pose: 'constructor', x: 7, height: '0.3', facing: -1, child: 1 },
    {
      pose: 'stand',
      walk_to: { x: -1 },
      accents: [
        { kind: 'hat', color: 'red' },
        { kind: 'crown' },
        { kind: 'top', color: '#A0b1C2' },
        ...Array(3).fill({ kind: 'hat' }),
      ],
    },
  ]
  const { shots } = visualScriptFile({ shots: [{ lines: [7], figures }] }, everyFive, rules)
  expect(shots[0]?.figures).toEqual([
    {
      role: '🙂'.repeat(60),
      pose: 'stand',
      to: 'sit',
      at: 0.3,
      x: 0.92,
      height: 0.2,
      facing: -1,
      child: true,
      accents: [],
    },
    {
      role: '',
      pose: 'stand',
      to: 'stand',
      at: 0.3,
      x: 0.5,
      height: 0.2,
      facing: 1,
      child: false,
      accents: [{ kind: 'hat' }, { kind: 'top', color: '#A0b1C2' }, { kind: 'hat' }, { kind: 'hat' }],
      walk_to: { x: 0.05, height: 0.2 },
    },
  ])
})

const cast = {
  hero: 'a cream figure with a red scarf',
  others: 'in cream',
  poses: { stand: 'standing', sit: 'sitting down' },
  accents: { hat: 'a straw hat', apron: 'an apron' },
  colours: { grey: [120, 120, 120], tan: [200, 170, 120] },
}

test('a plate is painted from its place, and with a cast from its figures', () => {
  const figures = [
    {
      role: "the hero's mother",
      pose: 'sit',
      child: true,
      accents: [
        { kind: 'hat', color: '#c8aa79' },
        { kind: 'apron', color: '#000000' },
      ],
    },
    { role: 'Hero', pose: 'walk' },
  ]
  const shots = [
    { lines: [3], place: 'A "quiet" pier. ', figures, why: 'They wait.' },
    { lines: [7], place: 'The sea' },
  ]
  const file = visualScriptFile({ shots }, everyFive, {
    ...rules,
    accents: ['hat', 'apron'],
    plates: { ...rules.plates, cast },
  })
  expect(file.shots.map(({ plate, painted_in }) => [plate, painted_in])).toEqual([
    ['plate_01.png', true],
    ['plate_02.png', false],
  ])
  expect(file.plates.map(({ name, seed, character }) => [name, seed, character])).toEqual([
    ['plate_01', 2000, true],
    ['plate_02', 2001, false],
  ])
  const [first, second] = file.plates
  expect(first?.place).toMatch(/^A "quiet" pier\. The whole frame is one single painting/)
  expect(first?.prompt).toMatch(/^Paint A 'quiet' pier\. The .* Nobody else is there as oil\.$/)
  // The hero comes first though the plan lists him second. #c8aa79 is 200, 170, 121, one step from
  // tan, and black is nearer to grey.
  expect(first?.place).toContain(
    "our hero, a cream figure with a red scarf, walking; a cartoon figure in cream, playing the hero's mother as a small child, wearing only a tan straw hat and a grey apron (no trousers or shoes: plain cream legs like the hero), sitting down. What happens: They wait. ",
  )
  expect(first?.place).toContain('Exactly two figures in the picture')
  expect(second?.place).toMatch(/through them$/)
})
