/*
 * Checks the way from a stored visual script to the layout: reading it, telling it in a prompt,
 * and applying an AI's placements. The fixtures hold one shot with a standing and a walking
 * figure, and a second whose figures are painted in. Expected values show how numbers are clamped,
 * what falls back to the script and what is dropped.
 */
import { parseReelLayout } from '@vellora/records/compositions/reel/reel-layout.ts'
import { expect, test } from 'vitest'
import { applyLayout, layoutPrompt, readVisualScript } from './layout-answer.ts'

const figure = {
  role: 'the hero',
  pose: 'stand',
  to: 'sit',
  at: 0.3,
  x: 0.5,
  height: 0.2,
  facing: 1,
  child: false,
  accents: [{ kind: 'hat' }, { kind: 'top', color: '#aabbcc' }],
}
/**
 * Has a planned walk, unlike the first figure, so it alone can be given a new end of its walk.
 */
const walker = { ...figure, role: 'a baker', accents: [], walk_to: { x: 0.7, height: 0.1 } }
/**
 * Smoke comes twice, to show that one answered detail serves only one detail of the shot.
 */
const life = ['steam', 'birds', 'smoke', 'smoke'].map(kind => ({ kind, where: 'there' }))
const shot = {
  n: 1,
  text: 'One.',
  start: 0,
  end: 2,
  frames: 60,
  place: 'a pier',
  figures: [figure, walker],
  life,
  camera: 'push',
  why: 'She waits',
  plate: 'plate_01.png',
}
const script = { shots: [shot, { ...shot, n: 2, figures: [], life: [], painted_in: true }] }
const rules = { turns: ['back'], coverMost: 0.04 }

/**
 * The shot number is sent as text, which has to count the same as the number 1.
 */
const firstShot = (decision: object, by: Parameters<typeof applyLayout>[2] = rules) =>
  applyLayout(readVisualScript(script), { shots: [{ n: '1', ...decision }] }, by).shots[0]

// Where two fields are wrong, the message names the one that is read first: why before n, and end
// before figures. The number in it is the shot's position, not its n.
test.each([
  [{ shots: [] }, 'reads a visual script without shots.'],
  [{ shots: [shot, 7] }, 'reads shot 2 of the visual script, which is not an object.'],
  [{ shots: [{ ...shot, why: 7, n: 'x' }] }, 'reads shot 1 of the visual script without why.'],
  [
    { shots: [{ ...shot, plate: '../plate.png' }] },
    'reads shot 1 of the visual script with a plate that is not a file name in the plates folder.',
  ],
  [{ shots: [{ ...shot, end: Number.NaN, figures: 1 }] }, 'reads shot 1 of the visual script without end.'],
  [{ shots: [{ ...shot, figures: [{ role: 'x' }] }] }, 'reads shot 1 of the visual script without figures.'],
])('the visual script %j is refused', (data, problem) => {
  expect(() => readVisualScript(data)).toThrow(new Error(problem))
})

test('the prompt tells every shot in a line', () => {
  const text = { text_look: '', text_area: 'the top', text_rule: '', caption_rule: '', text_check: '' }
  expect(layoutPrompt('{sheet}: {text_area}\n{shots}{note}', readVisualScript(script), 'a.jpg', text)).toBe(
    [
      'a.jpg: the top',
      '1. "One." | place: a pier | figures: the hero (hat, top): stand -> sit; a baker (plain): stand -> sit, walks | life: steam (there), birds (there), smoke (there), smoke (there) | why: She waits',
      '2. "One." | place: a pier | figures: no figure | life:  | why: She waits | FIGURES PAINTED INTO THE PICTURE (no figure is drawn on top: give it no figures, only place its living details and covers)',
    ].join('\n'),
  )
})

test('figures are placed within the frame, and only a walking one walks', () => {
  // The first figure has no planned walk, so the answered one is ignored, and the text "tall"
  // leaves its height at 0.2. The second walks, but the answer gives only y, so the walk ends at
  // the figure's placed x and height, 0.5 and 0.2, and not at the planned 0.7 and 0.1. The third
  // placement has no figure to go to.
  const figures = [
    { x: 1.2, y: 0.1, height: 'tall', on_steps: 'yes', turn: 'constructor', walk_to: { x: 0.1 } },
    { turn: 'back', walk_to: { y: 2 } },
    { x: 0.1 },
  ]
  expect(firstShot({ figures })?.figures).toEqual([
    { ...figure, x: 0.96, y: 0.3, on_steps: true, seat: false },
    {
      ...walker,
      y: 0.84,
      on_steps: false,
      seat: false,
      turn: 'back',
      walk_to: { x: 0.5, y: 0.99, height: 0.2 },
    },
  ])
})

// In the second case the only answered smoke goes to the first smoke, so the second one
// disappears. Birds stay without a placement, and rain is ignored because the shot has none.
test.each([
  ['steam and smoke without a source go', [{ kind: 'birds', y: 7, h: 'x' }], [{ ...life[1], y: 1.2 }]],
  [
    'each takes the first of its kind, and none is added',
    [{ kind: 'smoke', x: 0.1 }, { kind: 'rain' }, { kind: 'steam' }],
    [life[0], life[1], { ...life[2], x: 0.1 }],
  ],
  ['nothing said leaves them', undefined, life],
])('living details: %s', (_, given, expected) => {
  expect(firstShot({ life: given })?.life).toEqual(expected)
})

test('only small boxes are covered, and only when the rules say how much', () => {
  // The first box covers 0.06 of the frame and is too large. The second is cut at the right edge
  // to a width of 0.1. The third is exactly 0.04 and stays. The fourth has no area, and the last
  // lacks three sides.
  const cover = [
    { x: 0, y: 0, w: 0.3, h: 0.2 },
    { x: 0.9, y: 0.5, w: 0.3, h: 0.1 },
    { x: 0, y: 0, w: 0.2, h: 0.2 },
    { x: 0.2, y: 0.2, w: 0, h: 0.2 },
    { x: 0.2 },
  ]
  expect(firstShot({ cover })?.cover).toEqual([
    { x: 0.9, y: 0.5, w: 0.1, h: 0.1 },
    { x: 0, y: 0, w: 0.2, h: 0.2 },
  ])
  expect(firstShot({ cover }, { turns: [] })).not.toHaveProperty('cover')
})

test('a layout reads as the render reads it, whatever was answered', () => {
  // Shots 0 and 3 do not exist and 7 is no object, so none of them changes anything. Both
  // decisions for shot 2 apply in turn: the caption goes to 0.18 and then to 0.6.
  const decisions = [{ n: 0 }, { n: 3 }, 7, { n: 2, figures: [{}], caption_y: 0.1 }, { n: 2, caption_y: 0.9 }]
  for (const answer of [undefined, { shots: decisions }]) {
    expect(parseReelLayout(applyLayout(readVisualScript(script), answer, rules)).ok).toBe(true)
  }
  const [first, second] = applyLayout(readVisualScript(script), { shots: decisions }, rules).shots
  expect([first?.caption_y, second?.caption_y, second?.painted_in]).toEqual([undefined, 0.6, true])
})
