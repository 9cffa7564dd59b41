/*
 * Runs the whole way from raw film data to the finished schedule, against a fixed plan and a fixed
 * list of pictures. At 120 beats a minute and 30 frames a second a beat is 15 frames, so expected
 * frames can be worked out by hand. The cases cover timing of shots and inputs, heading blocks,
 * camera framing, and film data that is wrong.
 */
import { expect, test } from 'vitest'
import { readLaunchFilmData } from '../film-data.ts'
import { cameraFindings } from '../self-check/camera-findings.ts'
import type { TypedLine } from '../sound/sound-plan.ts'
import { launchFilmSchedule, shotProbeFrames } from './make-schedule.ts'

/**
 * The sizes are picked for their shapes: smaller than the film, much higher than wide, exactly one
 * row too high, and one with its content in a small part of the page.
 */
const PICTURES = [
  { file: 'a.png', width: 3840, height: 2160 },
  { file: 'small.png', width: 1280, height: 720 },
  { file: 'phone.png', width: 1170, height: 2532 },
  { file: 'laptop.png', width: 2880, height: 1800 },
  { file: 'tablet.png', width: 2048, height: 2732 },
  { file: 'page.png', width: 1920, height: 4000 },
  { file: 'row-more.png', width: 1920, height: 1081 },
  { file: 'form.png', width: 3840, height: 2160, content: { x: 600, y: 300, width: 720, height: 400 } },
]
const shot = (id: string, from: number, to: number, more?: object) => ({
  id,
  screen: 'a.png',
  from,
  to,
  ...more,
})
const line = (text: string, start: number): TypedLine => ({ text, start, framesPerLetter: 1 })
const input = (text: string, shot: string) => ({
  text,
  kind: 'input',
  shot,
  box: [0, 0, 300, 40],
  color: 'red;}</style>',
})

/**
 * Goes through the real reader first, so defaults and limits that it sets apply here too.
 */
function scheduled(shots: object[], typed: TypedLine[] = [], lines: object[] = []) {
  const data = readLaunchFilmData({ shots, lines })
  if (!data) throw new Error('No shot was read.')
  const plan = { bpm: 120, bars: 32, open: 0, fadeBars: 2, fps: 30, scenes: [], typed }
  const { schedule, problems } = launchFilmSchedule(data, plan, PICTURES)
  return { ...schedule, problems }
}

// The line starts at frame 300 and its input must be ready at 270, so shot `two` moves from 285 to
// 270 and shot `one` ends there. The stop at 9.8 s, frame 294, lands while letters are typed and
// is brought forward to 9 s. `empty` starts on the same frame as `one`, which leaves it no frames;
// the input's shot index is therefore 1.
test("an input's shot comes a second early with its camera landed, and an empty shot is dropped", () => {
  const { shots, inputs } = scheduled(
    [
      shot('empty', 0, 5),
      shot('one', 0, 9.5),
      shot('two', 9.5, 14, { stops: [{ at: 9.8, c: [500, 500, 2] }] }),
    ],
    [line('rye', 10)],
    [input('rye', 'two')],
  )
  expect(shots).toMatchObject([
    { id: 'one', end: 270 },
    { id: 'two', from: 270, stops: [{ at: 9 }] },
  ])
  expect(inputs).toMatchObject([
    { shot: 1, size: 24, color: '#16131d', cover: [298, 420], line: { from: 300, to: 420 } },
  ])
})

// Alone, the heading stays 36 frames after its last letter: 300 + 36 = 336. With an input ready at
// 340 it should leave at 340 - 12 = 328, but the hold after the last letter wins and gives 331.
test.each([
  [[], 336],
  [[line('rye', 370 / 30)], 331],
])('a heading before %j leaves on frame %i', (later, out) => {
  const { blocks, hide, shots } = scheduled(
    [shot('one', 9, 20)],
    [line('H', 10), ...later],
    later.map(({ text }) => input(text, 'one')),
  )
  expect(blocks).toMatchObject([{ from: 300, out, end: out + 12 }])
  expect(shots.flatMap(each => shotProbeFrames(each, hide)).every(frame => frame >= out + 12)).toBe(true)
})

// `For` stays to the end, while `a` ends at 150, where `b` starts. The block leaves at 150 + 36 =
// 186 and is gone 12 frames later, at 198.
test('swap words replace each other behind the first part', () => {
  const placed = (text: string, place: string) => ({ text, kind: 'heading', block: 'swap', place })
  const { blocks } = scheduled(
    [shot('one', 0, 1)],
    [line('For', 2), line('a', 3), line('b', 5)],
    [placed('For', 'row'), placed('a', 'swap'), placed('b', 'swap')],
  )
  expect(blocks[0]?.rows.map(row => row.map(({ from, to }) => [from, to]))).toEqual([
    [
      [60, 198],
      [90, 150],
      [150, 198],
    ],
  ])
})

// A camera is the picture's left, top and scale. Zoom 1.2 is drawn at 1.3, so left is 960 - 960 ×
// 1.3 = -288; zoom 1.1 falls back to 1 and zoom 5 stops at 2. For `form.png` the centre moves to
// the content's middle, y 500, so top is 540 - 500 × 2 = -460.
test.each([
  ['a.png', 1.2, [-288, -162, 1.3]],
  ['a.png', 1.1, [0, 0, 1]],
  ['a.png', 5, [-960, -540, 2]],
  ['small.png', 2, [320, 180, 0.6667]],
  ['form.png', 1, [-960, -460, 2]],
  ['tablet.png', 1.1, [579.49, 32.4, 0.3964]],
  ['tablet.png', 2, [0, 0, 1]],
  ['page.png', 1, [0, 0, 1]],
  ['row-more.png', 1, [0, 0, 1]],
])('%s asked at zoom %f is drawn at %j', (screen, zoom, cam) => {
  expect(
    scheduled([shot('one', 0, 1, { screen, stops: [{ at: 0, c: [960, 540, zoom] }] })]).shots[0]?.cam[0],
  ).toEqual(cam)
})

test('the camera goes on across a cut, stays under a wipe, and gives the self-check nothing to find', () => {
  const stops = [
    { at: 0, c: [960, 540, 1] },
    { at: 3, c: [600, 400, 2], mv: 8 },
  ]
  const { shots } = scheduled([
    shot('one', 0, 5, { stops }),
    shot('two', 5, 9),
    shot('three', 9, 12, { enter: 'wipe' }),
  ])
  // The first frame after the cut repeats the last frame before it.
  expect(shots[1]?.cam[0]).toEqual(shots[0]?.cam.at(-1))
  expect(shots).toMatchObject([{}, { end: 282 }, { wipe: [270, 282] }])
  const views = shots.flatMap(({ src, natural, cam }) =>
    cam.map(([x, y, scale]) => ({ picture: src, natural, box: [x, y, 1920 * scale, 1080 * scale] as const })),
  )
  expect(cameraFindings(views, [], 30, 120)).toEqual([])
})

// The higher screens are scaled to 1015.2 of the 1080 rows, which leaves 32.4 above and below.
test('a small picture keeps its pixels, and higher screens are shown whole, in the middle', () => {
  const { shots } = scheduled([
    shot('a', 0, 3, { screen: 'small.png' }),
    shot('b', 3, 6, { screen: 'phone.png' }),
    shot('c', 6, 9, { screen: 'laptop.png' }),
  ])
  expect(shots.map(({ cam }) => cam[0])).toEqual([
    [320, 180, 0.6667],
    [725.45, 32.4, 0.2443],
    [147.84, 32.4, 0.846],
  ])
})

// File names are compared exactly, so `A.png` finds no picture and its shot is dropped. The first
// `rye` placing takes the typed line and, without a shot, becomes a heading; the second is left
// over.
test('what the film data got wrong is reported, and the film is still made', () => {
  const { problems, blocks } = scheduled(
    [shot('one', 0, 5, { screen: 'A.png' })],
    [line('rye', 2)],
    [input('rye', 'one'), input('rye', 'one')],
  )
  expect(problems).toEqual(
    ['not a typed line', 'shows A.png', 'has no shot of the film data'].map(words =>
      expect.stringContaining(words),
    ),
  )
  expect(blocks).toHaveLength(1)
})
