import { LAUNCH_FILM } from '../launch-film.ts'

/** What the sound of every launch film keeps to. */
export const LAUNCH_FILM_SOUND = {
  /** In beats a minute. */
  tempo: { min: 104, max: 128 },
  beatsPerBar: 4,
  filmSeconds: { min: LAUNCH_FILM.minSeconds, max: LAUNCH_FILM.maxSeconds },
  /** The share by which a track may be sped up or slowed to the film's tempo. */
  maxStretch: 0.04,
  /** How long the music fades out when the plan doesn't say. */
  fadeBars: 2,
  /** The most drift of a track whose beat a film can be cut to. */
  steadyMs: 15,
  /** The loudness of each key tap, and the loudest moment of all of them together. */
  tap: { gain: { min: 0.5, max: 0.8 }, layerPeak: 0.42 },
} as const

/** What a film's bars are laid by; the times are in seconds. */
export type FilmClock = {
  readonly bpm: number
  /** The quiet before the first bar. */
  readonly open: number
  readonly seconds: number
  readonly fadeBars?: number
}

/** When a bar starts, counted from 1. */
export function barStart({ bpm, open }: Pick<FilmClock, 'bpm' | 'open'>, bar: number): number {
  return open + (bar - 1) * barSeconds(bpm)
}

export function barSeconds(bpm: number): number {
  return (60 * LAUNCH_FILM_SOUND.beatsPerBar) / bpm
}

/** The length of the film that a plan lays. */
export function plannedSeconds(plan: Pick<FilmClock, 'bpm' | 'open'> & { readonly bars: number }): number {
  return barStart(plan, plan.bars + 1)
}
