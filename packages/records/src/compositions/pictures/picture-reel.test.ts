/*
 * Covers the picture Reel from its step's settings to its manifest: which inputs the step accepts,
 * when each picture is seen, what a written manifest may hold, and how the mood is shortened.
 */
import { expect, test } from 'vitest'
import { parseMadeReel, parsePictureReelStep, pictureReelTimes, reelMoodOf } from './picture-reel.ts'

/**
 * Length, bytes and track name all sit exactly on their limits. The name counts as 200 characters
 * because code points are counted, not UTF-16 units.
 */
const reel = {
  made: true,
  file: 'reel.mp4',
  seconds: 90,
  bytes: 200 * 1024 * 1024,
  pictures: 4,
  track: { assetId: 'a_1', name: '🎵'.repeat(200) },
}

// Neighbours share a swipe of 0.5 s, so 4 pictures take 4 × 3 - 3 × 0.5 = 10.5 s. A single picture
// would end at 3 s and is held to the minimum of 5.
test.each([
  [1, 5, 0],
  [2, 5.5, 2.5],
  [4, 10.5, 7.5],
  [20, 50.5, 47.5],
])('%i pictures take %f s, the last from %f s on', (count, seconds, start) => {
  const times = pictureReelTimes(count)
  expect(times.seconds).toBe(seconds)
  expect(times.slots).toHaveLength(count)
  expect(times.slots.at(-1)).toEqual({ start, end: seconds })
})

test('a picture is seen as long as its words take to read, within what a Reel may last', () => {
  const words = (count: number) => Array(count).fill('bread').join(' ')
  // Fifteen words take 1 + 15 / 3 = 6 s. One word, or no entry in the list at all, falls back on 3
  // s.
  expect(pictureReelTimes(3, [words(15), 'One'])).toEqual({
    slots: [
      { start: 0, end: 6 },
      { start: 5.5, end: 8.5 },
      { start: 8, end: 11 },
    ],
    seconds: 11,
  })
  // Thirty words ask for 11 s, 8 more than the least. The 19 long pictures want 152 s extra where
  // 90 - 50.5 = 39.5 is left, so each gets about 26% of its extra, and the last keeps its 3 s.
  const { slots, seconds } = pictureReelTimes(20, [...Array(19).fill(words(30)), 'One'])
  expect(seconds).toBe(90)
  expect(slots.at(-1)?.start).toBeCloseTo(87, 1)
})

test.each([0, 21, 2.5])('there is no Reel of %f pictures', count => {
  expect(() => pictureReelTimes(count)).toThrow(`A picture Reel has 1 to 20 pictures, not ${count}.`)
})

test('a Reel at its limits reads, and its track may be no Asset', () => {
  expect(parseMadeReel({ ...reel, step: 'reel' })).toEqual({ ok: true, value: reel })
  const { assetId, ...track } = reel.track
  expect(parseMadeReel({ ...reel, track })).toMatchObject({ value: { track: { assetId: null } } })
  // When no Reel was made, the reason alone is kept, so the file is dropped without being checked.
  expect(parseMadeReel({ made: false, reason: 'The music is off.', file: 1 })).toEqual({
    ok: true,
    value: { made: false, reason: 'The music is off.' },
  })
})

test('everything that is wrong with a Reel is reported at once', () => {
  const track = { assetId: 'a'.repeat(65), name: ' ' }
  const file = { made: true, file: '../reel.mp4', seconds: 90.001, bytes: reel.bytes + 1, pictures: 0, track }
  expect(parseMadeReel(file)).toEqual({
    ok: false,
    problems: [
      "The Reel's file is not reel.mp4.",
      "The Reel's length is not between 0 and 90 seconds.",
      "The Reel's size is not a number of bytes the online service takes.",
      'The Reel does not say how many pictures it is made of.',
      'The Reel does not name its track.',
      "The Reel's track is an Asset with an id that is no id.",
    ],
  })
  expect(parseMadeReel({ made: false, reason: '' }).ok).toBe(false)
})

test('the step takes the pictures and the words that it reads, and nothing else', () => {
  const inputs = { pictures: 'picture/pictures.json', words: 'quote/quote.json' }
  const parsed = (changes: object, reads = Object.values(inputs)) =>
    parsePictureReelStep({ settings: { action: 'picture_reel', inputs, ...changes }, reads })
  expect(parsed({})).toEqual({ ok: true, value: inputs })
  // With no reads, a path that is text is reported as not read, while words that are no text get
  // the message for a missing input.
  expect(parsed({ inputs: { ...inputs, words: 1, report: 'a' } }, [])).toEqual({
    ok: false,
    problems: [
      'has pictures "picture/pictures.json" in its inputs, but does not read it.',
      'needs the words among its inputs, as one of the paths it reads.',
      'has the input "report", which the Reel does not have (only pictures, words).',
    ],
  })
})

// The space is trimmed before the cut at 80. The note needs two UTF-16 units where one is left, so
// it is dropped whole rather than split.
test.each([
  [{ mood: ` ${'a'.repeat(79)}🎵b` }, 'a'.repeat(79)],
  [{ mood: 7 }, ''],
  [undefined, ''],
])('the mood of %j is kept short', (words, mood) => {
  expect(reelMoodOf(words)).toBe(mood)
})
