import { isNumber, isPositive, isText, jsonText } from '../core/parsed.ts'
import { milliseconds } from '../core/rounding.ts'
import { needs, oneOf, optional, type Read, resultReaderOf } from '../core/shape.ts'
import { meanOf } from '../core/sums.ts'

/** The tempos that are searched, in beats a minute, and the one that the search leans towards. */
export const KINETIC_TEMPO = { min: 80, max: 160, centre: 116 } as const

/** A steady beat: its tempo, and the second of every beat. */
export type BeatGrid = { readonly bpm: number; readonly beats: readonly number[] }

/** The beat that a kinetic text Reel lands on: found in a track, or an even pulse. */
export const readBeatGrid = resultReaderOf(
  {
    bpm: needs(isPositive, 'The beat has no tempo.'),
    beats: needs(isRising, "The beat's seconds are not a rising list of at least two numbers."),
    source: needs(
      oneOf(['track', 'pulse']),
      source => `The beat's source ${jsonText(source)} is not "track" or "pulse".`,
    ),
    track: optional(isText),
  },
  'The beat is not an object.',
)
/** @kept What the file of a beat holds. */
export type BeatFile = Read<typeof readBeatGrid>

const HOP = 512
const MEAN_FRAMES = 43
const ENERGY_FLOOR = 0.000001
const LEAN_OCTAVES = 0.5
const LEAST_CONFIDENCE = 0.12
const PERIOD_STEP = 0.02

/** How much louder every frame of a sound starts than the sound around it. */
export function onsetEnvelope(samples: ArrayLike<number>, hop = HOP): readonly number[] {
  const energies = Array.from({ length: Math.floor(samples.length / hop) }, (_, frame) =>
    Math.log(ENERGY_FLOOR + meanSquare(samples, frame * hop, hop)),
  )
  const onsets = energies.map((energy, frame) => Math.max(0, energy - (energies[frame - 1] ?? energy)))
  return onsets.map((onset, frame) => {
    const latest = onsets.slice(Math.max(0, frame + 1 - MEAN_FRAMES), frame + 1)
    return Math.max(0, onset - meanOf(latest))
  })
}

/** The steady beat of a sound, laid over so many seconds; `undefined` when none is clear enough. */
export function findBeatGrid(
  samples: ArrayLike<number>,
  rate: number,
  seconds: number,
): BeatGrid | undefined {
  const envelope = onsetEnvelope(samples)
  const frameSeconds = HOP / rate
  const lag = clearestLag(envelope, frameSeconds)
  if (lag === undefined) return undefined
  const { period, offset } = bestComb(envelope, lag)
  const beatSeconds = period * frameSeconds
  const beats: number[] = []
  for (let beat = offset * frameSeconds; beat < seconds; beat += beatSeconds) beats.push(milliseconds(beat))
  return { bpm: Math.round((60 / beatSeconds) * 10) / 10, beats }
}

/** The beats of an even pulse. */
export function pulseBeats(bpm: number, seconds: number): readonly number[] {
  const period = 60 / bpm
  const beats: number[] = []
  for (let beat = 0; beat * period < seconds; beat++) beats.push(milliseconds(beat * period))
  return beats
}

function meanSquare(samples: ArrayLike<number>, from: number, count: number): number {
  let sum = 0
  for (let index = from; index < from + count; index++) sum += (samples[index] ?? 0) ** 2
  return sum / count
}

/** The whole number of frames after which the sound repeats best, if it does so clearly. */
function clearestLag(envelope: readonly number[], frameSeconds: number): number | undefined {
  const total = likeItselfAfter(0, envelope)
  if (!(total > 0)) return undefined
  const slowest = Math.ceil(60 / KINETIC_TEMPO.min / frameSeconds)
  let best = { lag: 0, strength: 0, score: Number.NEGATIVE_INFINITY }
  for (let lag = Math.floor(60 / KINETIC_TEMPO.max / frameSeconds); lag <= slowest; lag++) {
    const strength = likeItselfAfter(lag, envelope) / total
    const octaves = Math.log2(60 / (lag * frameSeconds) / KINETIC_TEMPO.centre)
    const score = strength * Math.exp(-0.5 * (octaves / LEAN_OCTAVES) ** 2)
    if (score > best.score) best = { lag, strength, score }
  }
  return best.strength < LEAST_CONFIDENCE ? undefined : best.lag
}

function likeItselfAfter(lag: number, envelope: readonly number[]): number {
  let sum = 0
  for (let frame = lag; frame < envelope.length; frame++)
    sum += (envelope[frame] ?? 0) * (envelope[frame - lag] ?? 0)
  return sum
}

/** The period and first frame whose even teeth hit the most onsets, around a whole lag. */
function bestComb(
  envelope: readonly number[],
  lag: number,
): { readonly period: number; readonly offset: number } {
  let best = { period: lag, offset: 0, sum: Number.NEGATIVE_INFINITY }
  for (let period = lag - 1; period <= lag + 1 + 1e-9; period += PERIOD_STEP)
    for (let offset = 0; offset < period; offset++) {
      const sum = combSum(envelope, period, offset)
      if (sum > best.sum) best = { period, offset, sum }
    }
  return best
}

function combSum(envelope: readonly number[], period: number, offset: number): number {
  let sum = 0
  for (let tooth = 0; offset + tooth * period < envelope.length; tooth++)
    sum += envelope[Math.round(offset + tooth * period)] ?? 0
  return sum
}

function isRising(value: unknown): value is readonly number[] {
  return (
    Array.isArray(value) &&
    value.length >= 2 &&
    Array.from(value).every((beat, index) => isNumber(beat) && (index === 0 || beat > value[index - 1]))
  )
}
