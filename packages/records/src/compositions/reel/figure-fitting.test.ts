/*
 * Checks what fitToFrame does to one figure, in two tables of cases that override a few fields of
 * the same standing figure. The first covers poses, the frame's edges, turns and what is kept in
 * `fitted`; the second covers where a walk ends, how tall the figure is there, and the view and
 * facing that follow.
 */
import { expect, test } from 'vitest'
import { fitToFrame } from './figure-fitting.ts'
import type { LayoutFigure } from './reel-layout.ts'

const rules = {
  groundSit: { sit: 'sit_ground', sit_lookup: 'sit_ground_lookup' },
  turns: { side: 0, back: 270 },
  awayMin: 0.07,
  figMin: 0.11,
}
/**
 * Without a y its feet are at 0.84, so its horizon lies at 0.84 - 2.5 * 0.2 = 0.34.
 */
const standing: LayoutFigure = {
  role: 'hero',
  pose: 'stand',
  to: 'stand',
  at: 0.5,
  x: 0.5,
  height: 0.2,
  facing: -1,
  child: false,
  accents: [],
}
const fitted = (more: Partial<LayoutFigure>) => fitToFrame([{ ...standing, ...more }], rules)[0]

// Standing, the margin is 0.25 * 0.2 * 16 / 9 + 0.02 = 0.1089; sitting, it is 0.18. `constructor`
// and `toString` must not find what objects inherit.
test.each<[string, Partial<LayoutFigure>, Partial<LayoutFigure>]>([
  [
    'sits on the ground without a seat',
    { pose: 'sit', to: 'sit_lookup' },
    { pose: 'sit_ground', to: 'sit_ground_lookup' },
  ],
  ['stays on its seat', { pose: 'sit', seat: true }, { pose: 'sit' }],
  ['keeps a pose named like a part of every object', { pose: 'constructor' }, { pose: 'constructor' }],
  ['stays inside the frame', { x: 0 }, { x: 0.1089 }],
  ['takes more room when it sits', { x: 1, pose: 'sit' }, { x: 0.82 }],
  ['may be as wide as the frame', { x: 1, height: 2 }, { x: 0.55 }],
  ['is turned as the layout says', { turn: 'back' }, { facing: -1, fitted: { view: 270 } }],
  ['is seen from the side in an unknown turn', { turn: 'toString' }, { fitted: { view: 0 } }],
  [
    'keeps its light, but not its old path',
    { fitted: { light: 1, path: 2, view: 45 } },
    { fitted: { light: 1, view: 0 } },
  ],
])('a figure %s', (_, more, expected) => {
  expect(fitted(more)).toMatchObject(expected)
  // The partial match above would let a leftover `path` pass, so `fitted` is compared whole.
  if (expected.fitted) expect(fitted(more)?.fitted).toEqual(expected.fitted)
})

// The end height comes from perspective, not from the walk: at y 0.76 it is 0.2 * (0.76 - 0.34) /
// 0.5 = 0.168. A rise under 0.07 is lengthened, but not past 0.35.
test.each<[string, Partial<LayoutFigure>, { x: number; y: number; height: number }, number, number]>([
  ['straight up', { walk_to: { x: 0.5, y: 0.76, height: 0.5 } }, { x: 0.5, y: 0.76, height: 0.168 }, 270, -1],
  [
    'a step up, which is made longer',
    { walk_to: { x: 0.5, y: 0.8 } },
    { x: 0.5, y: 0.77, height: 0.172 },
    270,
    -1,
  ],
  [
    'a step up stairs',
    { on_steps: true, walk_to: { x: 0.5, y: 0.8 } },
    { x: 0.5, y: 0.8, height: 0.184 },
    270,
    -1,
  ],
  [
    'a step up far away',
    { y: 0.4, walk_to: { x: 0.5, y: 0.38 } },
    { x: 0.5, y: 0.35, height: 0.18 },
    270,
    -1,
  ],
  [
    'a step up on the horizon',
    { y: 0.3, walk_to: { x: 0.5, y: 0.28 } },
    { x: 0.5, y: 0.28, height: 0.192 },
    270,
    -1,
  ],
  ['to the right', { walk_to: { x: 0.8 } }, { x: 0.8, y: 0.84, height: 0.2 }, 0, 1],
  ['toward the viewer', { y: 0.7, walk_to: { x: 0.5, y: 0.9 } }, { x: 0.5, y: 0.9, height: 0.28 }, 90, -1],
])('a figure walks %s', (_, more, walk, view, facing) => {
  expect(fitted(more)).toMatchObject({ walk_to: walk, facing, fitted: { view } })
})
