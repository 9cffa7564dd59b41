/*
 * Checks the path from a transcript or a list of timings to words in order, and the comparison of
 * the last word with the voice's length.
 */
import { expect, test } from 'vitest'
import { checkWordsFitVoice, parseWordTimings, readTranscript } from './word-timings.ts'

const heard = (word: string, start: number, end: number) => ({ word, start, end })
const transcribed = (text: string, start: number, end: number) => ({ text, start, end })

test('words may start together and run into each other, and keep only their three fields', () => {
  const words = [heard('a', 0, 2), heard('b', 0, 0), heard('c', 1, 1.5)]
  expect(parseWordTimings(words.map(word => ({ ...word, sure: 1 })))).toEqual({ ok: true, value: words })
})

test('a refused word is not what the next one is compared with', () => {
  // The third word is held against "a" at 1 s; against the refused "b" at 0.5 s it would have
  // passed.
  expect(parseWordTimings([heard('a', 1, 1), heard('b', 0.5, 1), heard('c', 0.7, 1)])).toEqual({
    ok: false,
    problems: [
      'Word 2 ("b") starts at 0.5 s, before the word before it.',
      'Word 3 ("c") starts at 0.7 s, before the word before it.',
    ],
  })
})

test('only the first five problems are reported', () => {
  const wrong = [heard('a', 2, 1), heard('a', -1, 1), {}, null, 'a', [], 7]
  const result = parseWordTimings(wrong)
  // Reading stops at the fifth problem, so the last two entries are never reached. Should the
  // result be ok, the left side gives `true` and the comparison fails.
  expect(result.ok || result.problems).toEqual([
    'Word 1 ("a") ends at 1 s, before it starts at 2 s.',
    'Word 2 ("a") starts at -1 s, before the voice does.',
    ...[3, 4, 5].map(n => `Word ${n} is not { "word": text, "start": seconds, "end": seconds }.`),
  ])
})

test('a transcript gives trimmed words to the millisecond and leaves out blank ones', () => {
  const transcript = [transcribed('  ', 0, 1), transcribed(' Hello ', 1.23456, 2.0004)]
  expect(readTranscript(transcript)).toEqual({ ok: true, value: [heard('Hello', 1.235, 2)] })
  expect(readTranscript([transcribed(' ', 0, 1)]).ok).toBe(false)
  expect(readTranscript([], true)).toEqual({ ok: true, value: [] })
})

test('words out of order stop a step, and are put in order for the Checks', () => {
  const transcript = [transcribed('a', 1, 1.2), transcribed('b', 0.8, 0.9), transcribed('c', 1.5, 1.6)]
  expect(readTranscript(transcript)).toMatchObject({ problems: [expect.stringMatching(/^Word 2 /)] })
  // "b" is moved up to the start of "a", and its end of 0.9 is raised to match, which leaves it
  // with no length.
  expect(readTranscript(transcript, true)).toEqual({
    ok: true,
    value: [heard('a', 1, 1.2), heard('b', 1, 1), heard('c', 1.5, 1.6)],
  })
  // An entry without `text` is not readable as a word, and this is refused even for the Checks.
  expect(readTranscript([...transcript, { word: 'd', start: 2, end: 3 }], true).ok).toBe(false)
})

// A word may end 0.25 s past the voice. The quiet after it may last 3 s, or a quarter of the voice
// without narration if that is longer: 5 s of 20, but still 3 s of 8.
test.each([
  [10.25, 10, true, true],
  [10.26, 10, true, false],
  [7, 10, true, true],
  [6.99, 10, true, false],
  [15, 20, false, true],
  [14.9, 20, false, false],
  [5, 8, false, true],
])('a last word that ends at %d s fits a voice of %d s (narrated: %s): %s', (end, voice, narrated, fits) => {
  expect(checkWordsFitVoice([heard('a', 0, end)], voice, narrated).ok).toBe(fits)
})
