import { clamp } from '../../core/clamp.ts'
import { fieldsOf, isCount, isNumber, isText, type ReadResult, unreadable } from '../../core/parsed.ts'
import { roundTo2 } from '../../core/rounding.ts'
import { barSeconds, LAUNCH_FILM_SOUND } from './sound-numbers.ts'
import type { TrackBeatGrid } from './track-beat-grid.ts'
import { isOverStretched } from './track-fit.ts'

const LONGEST_OPENING_SECONDS = 1
const END_MARGIN_SECONDS = 0.05

/** A track that can carry a film, and what the plan must keep to for it. */
export type LaunchFilmTrack = {
  /** Its file name. */
  readonly track: string
  readonly heardBpm: number
  readonly tempoFrom: 'the file' | 'the sound'
  /** The film's tempo. */
  readonly bpm: number
  readonly bars: { readonly min: number; readonly max: number }
  readonly barSeconds: number
}

export function launchFilmTrackFor(
  track: string,
  grid: TrackBeatGrid,
  trackSeconds: number,
): ReadResult<LaunchFilmTrack> {
  const { tempo, filmSeconds } = LAUNCH_FILM_SOUND
  const bpm = roundTo2(clamp(grid.bpm, tempo.min, tempo.max))
  if (isOverStretched(bpm / grid.bpm)) {
    return unreadable(
      `The track is ${grid.bpm} BPM, too far from the ${tempo.min} to ${tempo.max} BPM of a launch film.`,
    )
  }
  const fromFirstBar = trackSeconds - END_MARGIN_SECONDS - (grid.downbeats[0] ?? trackSeconds)
  const min = Math.ceil(filmSeconds.min / barSeconds(bpm))
  const max = Math.floor(
    Math.min(
      (filmSeconds.max - LONGEST_OPENING_SECONDS) / barSeconds(bpm),
      fromFirstBar / barSeconds(grid.bpm),
    ),
  )
  if (max < min) {
    return unreadable(
      `The track has ${Math.max(0, fromFirstBar).toFixed(1)} s from its first bar, too little for a launch film of at least ${filmSeconds.min} s.`,
    )
  }
  const tempoFrom = grid.source === 'stored' ? 'the file' : 'the sound'
  return {
    ok: true,
    value: { track, heardBpm: grid.bpm, tempoFrom, bpm, bars: { min, max }, barSeconds: barSeconds(bpm) },
  }
}

export function readLaunchFilmTrack(value: unknown): LaunchFilmTrack | undefined {
  const { track, heardBpm, tempoFrom, bpm, bars, barSeconds } = fieldsOf(value)
  const { min, max } = fieldsOf(bars)
  if (!isText(track) || !isNumber(heardBpm) || !isNumber(bpm) || !isNumber(barSeconds)) return undefined
  if (!isCount(min) || !isCount(max) || min > max) return undefined
  return {
    track,
    heardBpm,
    tempoFrom: tempoFrom === 'the file' ? tempoFrom : 'the sound',
    bpm,
    bars: { min, max },
    barSeconds,
  }
}
