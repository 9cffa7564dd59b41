import { upperMedian } from '../../core/median.ts'
import { type ReadResult, unreadable } from '../../core/parsed.ts'
import { roundTo2 } from '../../core/rounding.ts'
import { meanOf, sumOf } from '../../core/sums.ts'
import { findBeatGrid, KINETIC_TEMPO, onsetEnvelope } from '../../timings/beat-grid.ts'
import { LAUNCH_FILM_SOUND } from './sound-numbers.ts'

const TEMPO_TAGS = ['tbpm', 'bpm', 'tempo', 'tmpo', 'beats per minute']
const TEMPO_IN_NAME = /(?<![\d.])(\d{2,3}(?:\.\d+)?)\s*bpm(?![a-z])/i
const PLAUSIBLE = { min: 60, max: 200 }
const FINE_HOP = 128
const SEARCH_SHARE = 0.015
const SEARCH_STEP = 0.0002
const HIT_WINDOW = 0.2
const HIT_LEAST = 0.3
const LEAST_HITS = 8
const MOST_COVERAGE = 0.6
const FIT_ROUNDS = 3
const OUTLIER_SECONDS = 0.025
const STRONG_BEAT = 0.5
const LOW_HERTZ = 150
const ACCENT_WINDOW = 0.35
const ACCENT_LEAST = 0.25
const NO_CLEAR_BEAT = 'The track has no beat clear enough to cut a film to.'

const { beatsPerBar, steadyMs } = LAUNCH_FILM_SOUND

/** One steady tempo laid over a whole track; the times are in seconds. */
export type TrackBeatGrid = {
  readonly bpm: number
  readonly beats: readonly number[]
  /** The beats that begin a bar. */
  readonly downbeats: readonly number[]
  /** Whether the search started from a tempo that the file states. */
  readonly source: 'stored' | 'heard'
  /** What tells where a bar begins. */
  readonly bars: 'accent' | 'first beat'
  /** How much the bars' first beats stand out, from 0 to 1. */
  readonly accent: number
  readonly driftMs: number
}

/** In frames of the envelope. */
type Comb = { readonly period: number; readonly offset: number }
type Hit = { readonly beat: number; readonly time: number; readonly strength: number }
/** Beat k falls on `start + k * period` seconds. */
type Line = { readonly start: number; readonly period: number; readonly drift: number }

/** The tempo that a track's tags or its file name state. */
export function storedTempo(tags: Readonly<Record<string, string>> = {}, fileName = ''): number | undefined {
  const tagged = Object.entries(tags).flatMap(([name, value]) =>
    TEMPO_TAGS.includes(name.toLowerCase()) ? [value] : [],
  )
  return [...tagged, TEMPO_IN_NAME.exec(fileName)?.[1] ?? '']
    .map(Number.parseFloat)
    .find(bpm => isWithin(bpm, PLAUSIBLE))
}

/** Detects the beat grid of a track from its samples; `stated` is the tempo that its file names. */
export function hearTrack(
  samples: ArrayLike<number>,
  rate: number,
  stated?: number,
): ReadResult<TrackBeatGrid> {
  const seconds = samples.length / rate
  const stored = stated !== undefined && isWithin(stated, KINETIC_TEMPO) ? stated : undefined
  const tempo = stored ?? findBeatGrid(samples, rate, seconds)?.bpm
  const envelope = tempo === undefined ? [] : onsetEnvelope(samples, FINE_HOP)
  if (tempo === undefined || !envelope.some(onset => onset > 0)) return unreadable(NO_CLEAR_BEAT)

  const frameSeconds = FINE_HOP / rate
  const comb = bestComb(envelope, 60 / tempo / frameSeconds)
  const hits = beatHits(envelope, comb, frameSeconds, seconds)
  const usual = hits.length > 0 ? upperMedian(hits.map(hit => hit.strength)) : 0
  const kept = hits.filter(hit => hit.strength >= HIT_LEAST * usual)
  const expected = Math.max(1, Math.floor((seconds / frameSeconds - comb.offset) / comb.period))
  if (kept.length < LEAST_HITS || kept.length / expected < MOST_COVERAGE) return unreadable(NO_CLEAR_BEAT)

  const { start, period, drift } = steadyLine(kept)
  const ms = drift * 1000
  if (ms > steadyMs) {
    return unreadable(
      `The track's beats wander ${Math.round(ms)} ms from a steady grid (it was played live, or its tempo moves), so a film cannot be cut to its bars.`,
    )
  }
  const first = Math.max(0, Math.ceil(-start / period))
  const beats: number[] = []
  for (let beat = first; start + beat * period < seconds; beat++) beats.push(start + beat * period)
  if (beats.length < 2 * beatsPerBar) return unreadable('The track is too short to hold two bars.')

  const strong = hits.find(
    hit => hit.beat >= first && hit.beat < first + beats.length && hit.strength >= STRONG_BEAT * usual,
  )
  const firstStrong = strong ? strong.beat - first : 0
  const accented = accentPhase(lowAccents(samples, rate, beats, period), firstStrong)
  const phase = accented?.phase ?? firstStrong % beatsPerBar
  return {
    ok: true,
    value: {
      bpm: roundTo2(60 / period),
      beats,
      downbeats: beats.filter((_, index) => index % beatsPerBar === phase),
      source: stored === undefined ? 'heard' : 'stored',
      bars: accented ? 'accent' : 'first beat',
      accent: roundTo2(accented?.contrast ?? 0),
      driftMs: Math.round(ms * 10) / 10,
    },
  }
}

function bestComb(envelope: readonly number[], startingPeriod: number): Comb {
  // Each tooth takes the greatest of three frames; working that out once saves two thirds of the search.
  const widened = Float64Array.from(envelope, (onset, frame) =>
    Math.max(onset, envelope[frame - 1] ?? 0, envelope[frame + 1] ?? 0),
  )
  const steps = Math.round(SEARCH_SHARE / SEARCH_STEP)
  let best = { period: startingPeriod, offset: 0, score: -1 }
  for (let step = -steps; step <= steps; step++) {
    const period = startingPeriod * (1 + step * SEARCH_STEP)
    for (let offset = 0; offset < period; offset += 0.5) {
      const score = combScore(widened, offset, period)
      if (score > best.score) best = { period, offset, score }
    }
  }
  return best
}

function combScore(envelope: Float64Array, offset: number, period: number): number {
  let score = 0
  for (let position = offset; position < envelope.length - 1; position += period)
    score += envelope[Math.round(position)] ?? 0
  return score
}

/** The strongest onset around each tooth of the comb. */
function beatHits(
  envelope: readonly number[],
  { period, offset }: Comb,
  frameSeconds: number,
  seconds: number,
): readonly Hit[] {
  const reach = Math.max(1, Math.round(HIT_WINDOW * period))
  const hits: Hit[] = []
  for (let beat = 0; (offset + (beat + 0.5) * period) * frameSeconds < seconds; beat++) {
    const centre = Math.round(offset + beat * period)
    const from = Math.max(0, centre - reach)
    const around = envelope.slice(from, centre + reach + 1)
    const strength = Math.max(...around)
    if (strength > 0)
      hits.push({ beat, strength, time: (from + around.indexOf(strength) + 0.5) * frameSeconds })
  }
  return hits
}

/** The least-squares line through the hits, fitted again without those far off it. */
function steadyLine(hits: readonly Hit[], round = 1): Line {
  const meanBeat = meanOf(hits.map(hit => hit.beat))
  const meanTime = meanOf(hits.map(hit => hit.time))
  const period =
    sumOf(hits.map(hit => (hit.beat - meanBeat) * (hit.time - meanTime))) /
    sumOf(hits.map(hit => (hit.beat - meanBeat) ** 2))
  const start = meanTime - period * meanBeat
  const off = (hit: Hit) => Math.abs(hit.time - start - period * hit.beat)
  const drift = Math.sqrt(meanOf(hits.map(hit => off(hit) ** 2)))
  const near = hits.filter(hit => off(hit) <= Math.max(OUTLIER_SECONDS, 3 * drift))
  const isSettled = round === FIT_ROUNDS || near.length === hits.length || near.length < LEAST_HITS
  return isSettled ? { start, period, drift } : steadyLine(near, round + 1)
}

/** The mean power of the bass just after each beat. */
function lowAccents(
  samples: ArrayLike<number>,
  rate: number,
  beats: readonly number[],
  period: number,
): readonly number[] {
  const pull = 1 - Math.exp((-2 * Math.PI * LOW_HERTZ) / rate)
  const sums = new Float64Array(samples.length + 1)
  for (let index = 0, low = 0; index < samples.length; index++) {
    low += pull * ((samples[index] ?? 0) - low)
    sums[index + 1] = (sums[index] ?? 0) + low * low
  }
  const sampleAt = (time: number) => Math.min(samples.length, Math.round(time * rate))
  return beats.map(time => {
    const [from, end] = [sampleAt(time), sampleAt(time + ACCENT_WINDOW * period)]
    return end > from ? ((sums[end] ?? 0) - (sums[from] ?? 0)) / (end - from) : 0
  })
}

/** The place in the bar whose beats are clearly the heaviest, if there is one. */
function accentPhase(accents: readonly number[], firstStrong: number) {
  const means = Array.from({ length: beatsPerBar }, (_, phase) => {
    const ofPhase = accents.filter((_, index) => index >= firstStrong && index % beatsPerBar === phase)
    return ofPhase.length < 2 ? 0 : meanOf(ofPhase)
  })
  const [heaviest = 0, second = 0] = means.toSorted((one, other) => other - one)
  const contrast = heaviest > 0 ? 1 - second / heaviest : 0
  return contrast >= ACCENT_LEAST ? { phase: means.indexOf(heaviest), contrast } : undefined
}

function isWithin(value: number, { min, max }: { readonly min: number; readonly max: number }): boolean {
  return value >= min && value <= max
}
