import { expect, test } from 'vitest'
import { findBeatGrid, pulseBeats, readBeatGrid } from './beat-grid.ts'

const RATE = 22_050

/** Short clicks at a steady tempo, with silence between them. */
function clicks(bpm: number, first: number, seconds: number): Float32Array {
  const samples = new Float32Array(RATE * seconds)
  for (let beat = first; beat < seconds; beat += 60 / bpm) {
    const start = Math.round(beat * RATE)
    samples.fill(0.8, start, start + 200)
  }
  return samples
}

test('a steady click is found at its tempo, from its first beat', () => {
  const grid = findBeatGrid(clicks(116, 0.1, 30), RATE, 10)
  expect(Math.abs((grid?.bpm ?? 0) - 116)).toBeLessThanOrEqual(0.1)
  expect(grid?.beats[0]).toBe(0.093)
  expect(grid?.beats).toHaveLength(20)
})

test('a click faster than the search is found at half its tempo', () => {
  expect(findBeatGrid(clicks(170, 0, 30), RATE, 10)?.bpm).toBeCloseTo(85, 0)
})

test.each([
  ['silence', new Float32Array(RATE)],
  ['less than a frame', new Float32Array(511).fill(1)],
  ['a click slower than the search', clicks(60, 0, 30)],
])('%s has no beat', (_, samples) => {
  expect(findBeatGrid(samples, RATE, 10)).toBeUndefined()
})

test('a pulse does not drift', () => {
  const beats = pulseBeats(112, 60)
  expect(beats).toHaveLength(112)
  expect([beats[1], beats[3], beats.at(-1)]).toEqual([0.536, 1.607, 59.464])
})

test.each([
  [{}, true],
  [{ track: '' }, true],
  [{ beats: [0, 0] }, false],
  [{ beats: [1] }, false],
  [{ beats: [0, '1'] }, false],
  [{ bpm: 0 }, false],
  [{ source: 'Track' }, false],
])('a beat file with %j is read: %s', (changes, isRead) => {
  const file = { bpm: 120, beats: [0, 0.5], source: 'pulse' }
  const result = readBeatGrid({ ...file, ...changes })
  expect(result.ok && result.value).toEqual(isRead && file)
})
