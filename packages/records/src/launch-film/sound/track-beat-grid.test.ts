import { expect, test } from 'vitest'
import { valueRead } from '../../core/parsed.ts'
import { seededRandom } from '../../core/post-random.ts'
import { launchFilmTrackFor } from './heard-track.ts'
import { hearTrack, storedTempo } from './track-beat-grid.ts'
import { fitTrackToFilm } from './track-fit.ts'

const RATE = 22_050

/** A click on every beat from 0.3 s, and a bass drum on the second beat of every four. */
function drums(bpm: number, seconds: number, scatterSeconds = 0): Float32Array {
  const random = seededRandom(1)
  const samples = new Float32Array(seconds * RATE)
  for (let beat = 0; (beat * 60) / bpm < seconds - 1; beat++) {
    const start = Math.round((0.3 + (beat * 60) / bpm + (random() * 2 - 1) * scatterSeconds) * RATE)
    for (let index = 0; index < 2000; index++) {
      const wave = (hertz: number) => Math.sin((2 * Math.PI * hertz * index) / RATE)
      samples[start + index] =
        (0.4 * wave(1500) + (beat % 4 === 1 ? 0.5 * wave(70) : 0)) * Math.exp(-index / 400)
    }
  }
  return samples
}

test.each([
  [{ tempo: '300', BPM: '124 beats' }, '', 124],
  [{}, 'sunny 118 BPM.wav', 118],
  [{}, '1220bpm.mp3', undefined],
  [{}, '120bpms.mp3', undefined],
])('the tags %j and the name "%s" state the tempo %s', (tags, name, bpm) => {
  expect(storedTempo(tags, name)).toBe(bpm)
})

test('a track is heard at its real tempo, its bars by the bass, and carries a film of every length it allows', () => {
  const grid = valueRead(hearTrack(drums(121.2, 70), RATE, 120))
  if (!grid) throw new Error('The track was refused.')
  expect(grid).toMatchObject({ bpm: expect.closeTo(121.2, 1), source: 'stored', bars: 'accent' })
  expect(grid.downbeats[0]).toBeCloseTo(0.3 + 60 / 121.2, 1)

  const track = valueRead(launchFilmTrackFor('drums.wav', grid, 70))
  expect(track?.bars).toEqual({ min: 31, max: 34 })
  const film = (bars: number) => ({ bpm: grid.bpm, open: 1, seconds: 1 + (bars * 240) / grid.bpm })
  expect([34, 35].map(bars => fitTrackToFilm(grid, 70, film(bars)).ok)).toEqual([true, false])
  expect(launchFilmTrackFor('drums.wav', grid, 55).ok).toBe(false)
  expect(launchFilmTrackFor('drums.wav', { ...grid, bpm: 140 }, 70).ok).toBe(false)
})

test.each([
  ['silence', new Float32Array(10 * RATE), /no beat clear enough/],
  ['a live drummer', drums(120, 20, 0.04), /wander 2\d ms/],
])('%s is refused', (_, samples, why) => {
  expect(hearTrack(samples, RATE, 120)).toEqual({ ok: false, problems: [expect.stringMatching(why)] })
})
