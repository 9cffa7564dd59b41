/*
 * Runs `startsByLook` on made-up looks, mostly without `draw`, so that the choice is the same each
 * time. At two frames a second the look step is one frame, which makes an index into `looks` a
 * frame number.
 */
import { expect, test } from 'vitest'
import { type ShotStartsInput, startsByLook } from './shot-starts.ts'

const FPS = 2
const PIXELS = 256

/** A picture that is light on one side, as far as `edge`. */
function look(edge: number, light = 200): readonly number[] {
  // Three values make a pixel and 16 pixels a row, so `edge` counts columns.
  return Array.from({ length: PIXELS * 3 }, (_, value) => (Math.floor(value / 3) % 16 < edge ? light : 20))
}

const DARK = Array(PIXELS * 3).fill(5)
const FLAT = Array(PIXELS * 3).fill(120)

/** Footage of one frame each half second. */
function starts(looks: readonly (readonly number[])[], more: Partial<ShotStartsInput> = {}) {
  return startsByLook({ played: [4], fps: FPS, footageFrames: looks.length, looks, ...more })
}

const same = (count: number, shown = look(8)) => Array.from({ length: count }, () => shown)

// With no shot before it and no `draw`, all scores are 0 and the earliest stretch left wins. A cut
// also blocks starts less than three frames after it: the joint at 2 rules out 0 to 4, which
// leaves 5. In the last case the newest Post played up to frame 6, so a start there repeats only
// the older one.
test.each([
  ['dark footage', [...same(6, DARK), ...same(6)], {}, [6]],
  ['footage with nothing in it', [...same(6, FLAT), ...same(6)], {}, [6]],
  ['a joint', same(12), { joints: [2] }, [5]],
  ['a scene cut', same(12), { sceneCuts: [1, 3] }, [6]],
  ['a cut that only the looks tell', [...same(2), ...same(10, look(14))], {}, [2]],
  ['what another Post played', same(12), { avoid: [[[0, 5]]] }, [5]],
  ['what the last Post played, when all is played', same(12), { avoid: [[[0, 6]], [[0, 12]]] }, [6]],
] satisfies [string, ReturnType<typeof same>, Partial<ShotStartsInput>, number[]][])(
  'a shot keeps clear of %s',
  (_, looks, more, expected) => {
    expect(starts(looks, more)).toEqual(expected)
  },
)

test('shots show one view and then the other, each from its unplayed part', () => {
  const looks = [...same(40, look(4)), ...same(40, look(12))]
  const sights = [...same(40, [1, 0]), ...same(40, [0, 1])]
  const chosen = starts(looks, { played: [4, 4, 4, 4], sights })
  expect(chosen.map(start => (start < 40 ? 'first' : 'second'))).toEqual([
    'first',
    'second',
    'first',
    'second',
  ])
  expect(Math.abs((chosen[2] ?? 0) - (chosen[0] ?? 0))).toBeGreaterThanOrEqual(4)
})

test('every video of the footage gets its turn', () => {
  const chosen = starts(same(90), { played: [4, 4, 4], joints: [30, 60] })
  expect(new Set(chosen.map(start => Math.floor(start / 30)))).toEqual(new Set([0, 1, 2]))
})

test('footage that fits only once is used again rather than left out', () => {
  // Only a start at 0 fits four frames, and a wish that no stretch meets is dropped.
  expect(starts(same(4), { played: [4, 4] })).toEqual([0, 0])
})
