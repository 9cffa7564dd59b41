/*
 * Checks the style measures of a video from its raw traces to the numbers that are kept. Most
 * cases go through the measured helper, which fills in empty cuts and motion, so each test names
 * only the trace it is about. Zoom cases draw their own grey frames, because readingZooms works on
 * pixels.
 */
import { expect, test } from 'vitest'
import {
  type ReadingMeasures,
  readingMeasured,
  readingStillSeconds,
  readPictureMotion,
} from './reading-measures.ts'
import { readingZooms, ZOOM_SIZE } from './reading-zooms.ts'

/** A video at 30 frames a second. */
const measured = (
  seconds: number,
  more: Partial<Parameters<typeof readingMeasured>[0]> = {},
): ReadingMeasures => readingMeasured({ seconds, fps: 30, cuts: [], motion: [], ...more })

test('a video without a cut is one shot, and its beat is judged by no cut', () => {
  expect(measured(12, { beat: { bpm: 120, beats: [0, 0.5] } })).toEqual({
    seconds: 12,
    cuts: { count: 0, perSecond: 0, shotSeconds: { average: 12, shortest: 12, longest: 12 } },
    beat: { found: true, bpm: 120 },
    slowMotion: { share: 0, segments: [] },
    zooms: { count: 0, segments: [] },
  })
})

test('cuts that make no shot are dropped, and the others are on the beat within two frames', () => {
  // In order, 0.1 and 2.1 follow their predecessor by under 0.2 s and 10 is the end of the video,
  // so 2 and 2.3 stay and the shots last 2, 0.3 and 7.7 s.
  const cuts = [2.3, 0.1, 2, 2.1, 10]
  // The first beat is two frames from the cut at 2, which still counts; the second is three frames
  // from 2.3, which does not, hence a share of 0.5.
  const beat = { bpm: 60, beats: [2 + 2 / 30, 2.3 + 3 / 30] }
  expect(measured(10, { cuts, beat })).toMatchObject({
    cuts: { count: 2, perSecond: 0.2, shotSeconds: { average: 3.33, shortest: 0.3, longest: 7.7 } },
    beat: { onBeatShare: 0.5 },
  })
})

test.each([
  [12, [], [1.5, 3, 4.5, 6, 6.5, 7, 7.5, 9]],
  [8, [1, 2, 3, 4, 5, 6, 7], [0.5, 2.5, 3.5, 4.5, 6.5, 7.5]],
  [9, [3], [1.5, 2.63, 3.75, 4.88, 5.38, 5.88, 6, 7.5]],
])('the stills of %i s with cuts at %j are spread over the shots', (seconds, cuts, stills) => {
  // In the first row 6 is the middle still, so 6.5 and 7 are added. In the second it is 4.5, whose
  // shot ends at 5, so neither extra still fits.
  expect(readingStillSeconds(seconds, cuts)).toEqual(stills)
})

test('what the scene detector prints gives the cuts and the motion', () => {
  const output = `frame:0    pts:0       pts_time:0
lavfi.scd.mafd=0.000
frame:1    pts:512     pts_time:0.0333333
lavfi.scd.mafd=21.5
lavfi.scd.score=21.4
lavfi.scd.time=0.0333333
frame:2    pts:1024    pts_time:0.0666667
lavfi.scd.mafd=nan`
  // A frame without a time key gives no cut, and the nan of frame 2 gives no motion sample.
  expect(readPictureMotion(output)).toEqual({
    cuts: [0.0333333],
    motion: [
      { time: 0, value: 0 },
      { time: 0.0333333, value: 21.5 },
    ],
  })
})

test('footage that repeats its frames is slowed down', () => {
  // Every other frame of the seconds from 2 to 5 is a repeat.
  const motion = Array.from({ length: 240 }, (_, frame) => ({
    time: frame / 30,
    value: frame >= 60 && frame < 150 && frame % 2 === 1 ? 0.01 : 4,
  }))
  // Three of eight equal parts are slow, and 0.375 rounds to 0.38.
  expect(measured(8, { motion }).slowMotion).toEqual({ share: 0.38, segments: [{ from: 2, to: 5 }] })
})

/** Grey frames of a soft pattern, each at the scale given for it. */
function pictures(scales: readonly number[]): Uint8Array {
  const centre = (ZOOM_SIZE - 1) / 2
  return Uint8Array.from({ length: scales.length * ZOOM_SIZE ** 2 }, (_, byte) => {
    const scale = scales[Math.floor(byte / ZOOM_SIZE ** 2)] ?? 1
    const [x, y] = [byte % ZOOM_SIZE, Math.floor(byte / ZOOM_SIZE) % ZOOM_SIZE]
    // A larger scale stretches the waves away from the centre, as zooming in does.
    return 128 + 60 * Math.sin((x - centre) / scale / 3) + 60 * Math.cos((y - centre) / scale / 4)
  })
}
const growing = (frames: number, step: number) => Array.from({ length: frames }, (_, frame) => step ** frame)

test.each<[string, readonly number[], readonly number[], readonly object[]]>([
  ['zooms in', growing(8, 1.02), [], [{ from: 0, to: 1.17, direction: 'in' }]],
  ['zooms out', [1, ...growing(7, 0.98)], [], [{ from: 0.17, to: 1.17, direction: 'out' }]],
  ['zooms too shortly', growing(5, 1.04), [], []],
  ['zooms too little', growing(8, 1.005), [], []],
  ['stops for one frame', [1, 1.02, 1.04, 1.06, 1.06, 1.08, 1.1], [], [{ from: 0, to: 1, direction: 'in' }]],
  ['is cut in the middle', growing(8, 1.02), [0.66], []],
  ['is flat', new Array(8).fill(1e6), [], []],
])('a picture that %s is told from one that does not', (_, scales, cuts, zooms) => {
  // Eight frames at 6 a second hold seven moves, so a full zoom ends at 7 / 6 = 1.17 s.
  expect(readingZooms(pictures(scales), cuts)).toEqual(zooms)
})

test('a zoom is not taken for slow motion', () => {
  const motion = Array.from({ length: 42 }, (_, frame) => ({
    time: frame / 30,
    value: frame % 2 === 1 ? 0.01 : 4,
  }))
  expect(measured(1.4, { motion }).slowMotion.share).toBe(1)
  // The zoom covers 1.17 s of the single 1.4 s part, more than half, so its repeats no longer
  // count.
  expect(measured(1.4, { motion, pictures: pictures(growing(8, 1.02)) }).slowMotion.share).toBe(0)
})
