/*
 * Decides whether a track can carry a launch film and, if so, at which tempo and with how many
 * bars. launchFilmTrackFor works this out from the beat grid and the track's length, or refuses
 * with a reason; readLaunchFilmTrack defines the result's shape and reads such a value back.
 */
import { clamp } from '../../core/clamp.ts'
import { isCount, isNumber, isText, type ReadResult, unreadable } from '../../core/parsed.ts'
import { roundTo2 } from '../../core/rounding.ts'
import { by, oneOf, orElse, type Read, readerOf } from '../../core/shape.ts'
import { barSeconds, LAUNCH_FILM_SOUND } from './sound-numbers.ts'
import type { TrackBeatGrid } from './track-beat-grid.ts'
import { isOverStretched } from './track-fit.ts'

/**
 * The longest opening a plan may ask for, kept free so that the most bars still fit after it.
 */
const LONGEST_OPENING_SECONDS = 1
const END_MARGIN_SECONDS = 0.05

const readBars = readerOf({ min: isCount, max: isCount })

/** A track that can carry a film, and what the plan must keep to for it. */
export const readLaunchFilmTrack = readerOf({
  /** Its file name. */
  track: isText,
  heardBpm: isNumber,
  tempoFrom: orElse(oneOf(['the file']), 'the sound'),
  /** The film's tempo. */
  bpm: isNumber,
  bars: by(value => {
    // A range whose least is above its most is refused, as no plan could meet it.
    const bars = readBars(value)
    return bars && bars.min <= bars.max ? bars : undefined
  }),
  barSeconds: isNumber,
})
export type LaunchFilmTrack = Read<typeof readLaunchFilmTrack>

export function launchFilmTrackFor(
  track: string,
  grid: TrackBeatGrid,
  trackSeconds: number,
): ReadResult<LaunchFilmTrack> {
  const { tempo, filmSeconds } = LAUNCH_FILM_SOUND
  // A track inside the range keeps its tempo, and one outside moves to the nearest end: 130 BPM
  // becomes 128.
  const bpm = roundTo2(clamp(grid.bpm, tempo.min, tempo.max))
  if (isOverStretched(bpm / grid.bpm)) {
    return unreadable(
      `The track is ${grid.bpm} BPM, too far from the ${tempo.min} to ${tempo.max} BPM of a launch film.`,
    )
  }
  // Without a downbeat this comes out at -0.05 s, so the track is refused below as too short.
  const fromFirstBar = trackSeconds - END_MARGIN_SECONDS - (grid.downbeats[0] ?? trackSeconds)
  const min = Math.ceil(filmSeconds.min / barSeconds(bpm))
  // The film's limit is counted in bars at the film's tempo, the track's in bars at its own, since
  // stretching changes how long its bars last but not how many it has. At 120 BPM, 89.85 s of
  // track hold 44 whole bars.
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
