/*
 * Checks with plain numbers how a track is fitted to a film, how scene starts move onto bars, and
 * on which frames the key taps fall.
 */
import { expect, test } from 'vitest'
import { valueRead } from '../../core/parsed.ts'
import { keyTaps } from './key-taps.ts'
import { fitTrackToFilm, snapSceneStarts } from './track-fit.ts'

/**
 * A bar lasts 2 s at 120 BPM, so bars start at 0.25, 2.25 and so on, and 32 of them end at 64.25
 * s.
 */
const FILM = { bpm: 120, open: 0.25, seconds: 64.25 }

// 120 / 124 is 0.9677, within the 4% of stretch; 120 / 126 is 0.952, so that track is refused.
test.each([
  [120, 0.1, { delay: 0.15, sourceStart: 0, sourceSeconds: 64.1, fade: { start: 60.25, seconds: 4 } }],
  [120, 2, { delay: 0, sourceStart: 1.75 }],
  [124, 2, { tempo: expect.closeTo(0.9677, 4) }],
  [126, 2, undefined],
])('a track at %i BPM whose first bar is at %f s', (bpm, downbeat, fit) => {
  expect({ fit: valueRead(fitTrackToFilm({ bpm, downbeats: [downbeat] }, 90, FILM)) }).toMatchObject({ fit })
})

test('two scenes never share a bar, and none starts on the last', () => {
  // Both 8.2 and 8.4 lie nearest to bar 5, at 8.25 s, so the second has to give way. Bar 32, the
  // last, starts at 62.25 s.
  const scenes = (...starts: number[]) => starts.map(start => ({ id: 'a', start }))
  expect(valueRead(snapSceneStarts(scenes(8.2, 8.4), FILM))?.map(scene => scene.bar)).toEqual([5, 6])
  expect(snapSceneStarts(scenes(62.3), FILM).ok).toBe(false)
})

test("a line's letters are tapped on their frames, alike for the same Post", () => {
  const lines = [{ text: 'Hi there', start: 1, framesPerLetter: 2 }]
  const taps = keyTaps(lines, 30, 'post')
  // The space would fall on frame 34, which passes without a tap.
  expect(taps.map(tap => tap.frame)).toEqual([30, 32, 36, 38, 40, 42, 44])
  expect(keyTaps(lines, 30, 'post')).toEqual(taps)
  expect(keyTaps(lines, 30, 'other')).not.toEqual(taps)
})
