import { expect, test } from 'vitest'
import { lyricShots, type ShotCutterInput } from './beat-shots.ts'

const FPS = 30

function beats(seconds: number, period: number, first = 0): readonly number[] {
  return Array.from({ length: Math.ceil((seconds - first) / period) }, (_, beat) => first + beat * period)
}

function cut(seconds: number, more: Partial<ShotCutterInput> = {}) {
  return lyricShots({
    beats: beats(seconds, 0.5),
    fps: FPS,
    frames: seconds * FPS,
    footageFrames: 100 * FPS,
    ...more,
  })
}

const lengths = (seconds: number, more?: Partial<ShotCutterInput>) =>
  cut(seconds, more).map(({ from }, index, shots) => ((shots[index + 1]?.from ?? seconds * FPS) - from) / FPS)

test.each([
  ['fast shots take turns and a slow one comes after three', 24, {}, [4, 2, 4, 4, 4, 2, 4]],
  ['a last beat that leaves too little starts no shot', 7.9, {}, [4, 3.9]],
  ['shots of short bars grow until they can be seen', 9, { beats: beats(9, 0.3) }, [2.4, 2.4, 4.2]],
  ['a calm part is not cut', 16, { loudness: Array(32).fill(0.1).fill(1, 16) }, [8, 2, 4, 2]],
  ['a part of unknown loudness is not calm', 16, { loudness: Array(10).fill(1) }, [4, 2, 4, 4, 2]],
  [
    'long calm shots are halved',
    24,
    { beats: beats(24, 1), loudness: Array(48).fill(0.1).fill(1, 16) },
    [8, 4, 8, 4],
  ],
  ['a single beat cuts nothing', 24, { beats: [1] }, []],
  ['beats of no length cut nothing', 24, { beats: [1, 1, 1] }, []],
  ['footage shorter than the longest shot is not cut', 24, { footageFrames: 119 }, []],
] satisfies [string, number, Partial<ShotCutterInput>, number[]][])('%s', (_, seconds, more, expected) => {
  expect(lengths(seconds, more)).toEqual(expected)
})

test.each([
  [undefined, '---s---s---s'],
  [0, '------------'],
  [0.3, '--s--s--s--s'],
  [0.5, '-s-s-s-s-s-s'],
  [0.8, 'ssssssssssss'],
])('a share of %s slow shots gives %s', (slowShare, pace) => {
  const shots = cut(60, slowShare === undefined ? {} : { slowShare })
  expect(
    shots
      .map(({ rate }) => (rate ? 's' : '-'))
      .join('')
      .slice(0, 12),
  ).toBe(pace)
})

test('a Post made again gets the same shots, and another Post others', () => {
  expect(cut(30, { seed: 'a' })).toEqual(cut(30, { seed: 'a' }))
  expect(cut(30, { seed: 'b' })).not.toEqual(cut(30, { seed: 'a' }))
})

test('a burn marks a change of pace, never soon after another', () => {
  const burns = cut(60).flatMap(({ burn }, index) => (burn ? [index] : []))
  expect(burns).toEqual([3, 7, 11, 15])
})
