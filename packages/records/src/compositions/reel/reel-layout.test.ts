/*
 * Checks how parseReelLayout turns unknown JSON into a layout: which defaults it fills in, which
 * fields it moves or drops, and how it words its problems. The problem lists are compared whole,
 * so their order, which is the order of reading, counts too.
 */
import { expect, test } from 'vitest'
import { parseReelLayout } from './reel-layout.ts'

const figure = {
  role: 'hero',
  pose: 'sit',
  to: 'stand',
  at: 0.5,
  x: 0.4,
  height: 0.2,
  facing: 1,
  child: false,
}
const problemsOf = (...shots: readonly unknown[]) => {
  const read = parseReelLayout({ shots })
  return read.ok ? [] : read.problems
}

// `view` moves into `fitted`, while a null `occ` or `path` is left out. A null `walk_to` is kept
// as null, and `n`, which the reader does not know, is dropped.
test('a shot that says little has the usual rest', () => {
  const shot = {
    frames: 90,
    plate: 'plate_01.png',
    figures: [
      { ...figure, walk_to: null, occ: null, view: 270 },
      { ...figure, walk_to: { x: 1 }, path: null },
    ],
    life: [{ kind: 'mist', where: 'far' }],
    n: 1,
  }
  expect(parseReelLayout({ shots: [shot, { frames: 30 }] })).toEqual({
    ok: true,
    value: {
      shots: [
        {
          frames: 90,
          plate: 'plate_01.png',
          camera: 'locked',
          figures: [
            { ...figure, accents: [], walk_to: null, fitted: { view: 270 } },
            { ...figure, accents: [], walk_to: { x: 1 } },
          ],
          life: shot.life,
          captionY: 0.3,
          fitted: false,
          paintedIn: false,
          coverBoxes: [],
        },
        expect.objectContaining({ plate: null, figures: [] }),
      ],
    },
  })
})

// Reading goes on after a problem, so one shot reports several. Start 4 and end 3 are each valid
// alone; only their order is wrong.
test('everything that is wrong with a shot is reported', () => {
  expect(
    problemsOf({
      frames: 0,
      plate: '../a.png',
      depth: 'a.',
      caption_y: 1.01,
      painted_in: 'yes',
      cover: [{ x: 0, y: 0, w: 2, h: 1 }],
      start: 4,
      end: 3,
    }),
  ).toEqual([
    'Shot 1 has no frames: a whole number above 0.',
    'Shot 1 has plate "../a.png", which is not a file name in the plates folder.',
    'Shot 1 has depth "a.", which is not a file name in the plates folder.',
    'Shot 1 has a caption_y that is not a share of the frame, from 0 to 1.',
    'Shot 1 has a painted_in that is not true or false.',
    'Shot 1 has a cover that is not a list of { x, y, w, h } shares of the frame.',
    'Shot 1 ends at 3 s, before it starts at 4 s.',
  ])
  const { role: _, ...nobody } = figure
  const odd = { ...nobody, height: 0, accents: ['hat'], walk_to: { y: 1 }, on_steps: 1 }
  // The first figure is sound and adds nothing, but it still counts in the numbering, so the odd
  // one is figure 2.
  expect(problemsOf({ frames: 1, figures: [figure, odd], life: [{}] })).toEqual([
    'Shot 1, figure 2 has no role.',
    'Shot 1, figure 2 has no height above 0.',
    'Shot 1, figure 2 has accents that are not a list of objects.',
    'Shot 1, figure 2 has a walk_to that is not null or { x, y, height }.',
    'Shot 1, figure 2 has an on_steps that is not true or false.',
    'Shot 1 has living detail 1 with no kind.',
  ])
  // Ten shots that are not objects give one problem each, and the list is cut to the first 8.
  expect(problemsOf(...Array(10).fill(5))).toHaveLength(8)
})
