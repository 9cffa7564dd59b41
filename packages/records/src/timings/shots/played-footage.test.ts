/*
 * Checks the way from shots to seconds of each source video, and back from those seconds to frames
 * of the footage. Both count on the stretches lying end to end, so `b.mp4` begins at second 8.
 */
import { expect, test } from 'vitest'
import { footageToAvoid, playedFootage } from './played-footage.ts'

const stretches = [
  { footage: 'a.mp4', from: 30, seconds: 8 },
  { footage: 'b.mp4', from: 10, seconds: 8 },
]

test('shots tell what they play of each video', () => {
  const shots = [
    { from: 0, footageFrom: 0, rate: 0.5 as const },
    { from: 60, footageFrom: 210 },
  ]
  // At 30 fps the second shot plays seconds 7 to 9, so it crosses into `b.mp4` and gives two
  // parts.
  const played = playedFootage(shots, 120, 30, stretches)
  expect(played).toEqual([
    { footage: 'a.mp4', from: 30, to: 31 },
    { footage: 'a.mp4', from: 37, to: 38 },
    { footage: 'b.mp4', from: 10, to: 11 },
  ])
  expect(footageToAvoid([played], stretches, 30)).toEqual([
    [
      [0, 30],
      [210, 240],
      [240, 270],
    ],
  ])
  expect(playedFootage(shots, 120, 30, [])).toEqual([])
})

test('each earlier Post has the frames that it played, if any', () => {
  const earlier = [
    [{ footage: 'b.mp4', from: 12.5, to: 14 }],
    [
      { footage: 'b.mp4', from: 18, to: 20 },
      { footage: 'c.mp4', from: 12, to: 14 },
    ],
  ]
  // Second 12.5 of `b.mp4` is 10.5 of the footage, frame 315. The other Post keeps an empty list:
  // its part starts where the stretch ends.
  expect(footageToAvoid(earlier, stretches, 30)).toEqual([[[315, 360]], []])
})
