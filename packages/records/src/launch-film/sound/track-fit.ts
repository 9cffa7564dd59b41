import { clamp } from '../../core/clamp.ts'
import { type ReadResult, unreadable } from '../../core/parsed.ts'
import { barSeconds, barStart, type FilmClock, LAUNCH_FILM_SOUND } from './sound-numbers.ts'
import type { FilmScene } from './sound-plan.ts'
import type { TrackBeatGrid } from './track-beat-grid.ts'

/** How a track is cut, stretched and faded to lie under a film; the times are in seconds. */
export type TrackFit = {
  /** Above 1 the track is sped up. */
  readonly tempo: number
  readonly sourceStart: number
  readonly sourceSeconds: number
  /** The silence before a track whose first bar comes too early for the film's opening. */
  readonly delay: number
  readonly fadeIn: number
  readonly fade: { readonly start: number; readonly seconds: number }
  readonly seconds: number
}

export type SnappedScene = {
  readonly id: string
  readonly requested: number
  readonly bar: number
  readonly start: number
  readonly moved: number
}

/** Lays the track's first downbeat on the film's first bar. */
export function fitTrackToFilm(
  grid: Pick<TrackBeatGrid, 'bpm' | 'downbeats'>,
  trackSeconds: number,
  film: FilmClock,
): ReadResult<TrackFit> {
  const { bpm, open, seconds, fadeBars = LAUNCH_FILM_SOUND.fadeBars } = film
  const tempo = bpm / grid.bpm
  if (isOverStretched(tempo)) {
    return unreadable(
      `The track is ${grid.bpm} BPM and the film is ${bpm} BPM: more than 4 % apart, which would be heard.`,
    )
  }
  const [downbeat] = grid.downbeats
  if (downbeat === undefined) return unreadable('The track has no whole bar.')
  const needed = (seconds - open) * tempo
  if (downbeat + needed > trackSeconds) {
    return unreadable(
      `The track has ${(trackSeconds - downbeat).toFixed(1)} s from its first bar, and the film needs ${needed.toFixed(1)} s: it is too short to play to the end without being cut off.`,
    )
  }
  const sourceStart = Math.max(0, downbeat - open * tempo)
  const fadeSeconds = Math.min(fadeBars * barSeconds(bpm), Math.max(0, seconds - open))
  return {
    ok: true,
    value: {
      tempo,
      sourceStart,
      sourceSeconds: downbeat + needed - sourceStart,
      delay: Math.max(0, open - downbeat / tempo),
      fadeIn: clamp(open, 0.005, 0.08),
      fade: { start: seconds - fadeSeconds, seconds: fadeSeconds },
      seconds,
    },
  }
}

export function isOverStretched(tempo: number): boolean {
  return Math.abs(tempo - 1) > LAUNCH_FILM_SOUND.maxStretch
}

/** Moves each scene's start to the nearest bar line after the scene before it. */
export function snapSceneStarts(
  scenes: readonly FilmScene[],
  film: FilmClock,
): ReadResult<readonly SnappedScene[]> {
  const snapped: SnappedScene[] = []
  for (const { id, start: requested } of scenes) {
    const bar = Math.max(
      (snapped.at(-1)?.bar ?? 0) + 1,
      Math.round((requested - film.open) / barSeconds(film.bpm)) + 1,
    )
    const start = barStart(film, bar)
    if (start >= film.seconds - barSeconds(film.bpm)) {
      return unreadable(
        `The scene "${id}" would start at ${start.toFixed(1)} s, on the last bar of a ${film.seconds.toFixed(1)} s film, where the music is fading out.`,
      )
    }
    snapped.push({ id, requested, bar, start, moved: start - requested })
  }
  return { ok: true, value: snapped }
}
