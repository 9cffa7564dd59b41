import { mediaInput } from '../../core/media-input.ts'
import { isNumber } from '../../core/parsed.ts'
import { roundTo2 } from '../../core/rounding.ts'
import type { BeatGrid } from '../../timings/beat-grid.ts'
import { EPSILON, printedFrames } from '../code-measures.ts'
import { type MotionSample, slowMotionIn } from '../slow-motion.ts'
import { judgeCuts } from '../step-measures.ts'
import { type ReadingSpan, shotsBetween, spanLength } from './reading-spans.ts'
import { readingZooms, type ZoomSpan } from './reading-zooms.ts'

/** The longest video whose style is read, in seconds. */
export const READING_MAX_SECONDS = 180

/** From which score on the scene detector sees a cut. */
export const SCENE_CUT_SCORE = 7

/** The shortest average shot of each pace; below all of them a video is fast. */
export const PACE_SHOT_SECONDS = { slow: 4, steady: 2, quick: 1 } as const

const MIN_SHOT_SECONDS = 0.2

const STILLS = 6
/** Two more stills soon after the middle one show how a line comes on. */
const BURST_SECONDS = [0.5, 1]
const BURST_ROOM = 0.05

/** What code measures about the style of a video. */
export type ReadingMeasures = {
  readonly seconds: number
  readonly cuts: {
    readonly count: number
    readonly perSecond: number
    readonly shotSeconds: { readonly average: number; readonly shortest: number; readonly longest: number }
  }
  /** The share of the cuts that land on a beat is absent when there is no cut. */
  readonly beat:
    | { readonly found: false }
    | { readonly found: true; readonly bpm: number; readonly onBeatShare?: number }
  readonly slowMotion: { readonly share: number; readonly segments: readonly ReadingSpan[] }
  readonly zooms: { readonly count: number; readonly segments: readonly ZoomSpan[] }
}

/** What the measures of a video are worked out from. */
export type VideoTraces = {
  readonly seconds: number
  readonly fps: number
  /** As the scene detector found them. */
  readonly cuts: readonly number[]
  readonly motion: readonly MotionSample[]
  readonly beat?: BeatGrid
  /** The video as small grey frames. */
  readonly pictures?: ArrayLike<number>
}

export function readingPictureArguments(video: string): readonly string[] {
  const filters = `scale=160:-2,scdet=threshold=${SCENE_CUT_SCORE},metadata=mode=print:file=-`
  return ['-v', 'error', '-nostats', ...mediaInput(video), '-an', '-vf', filters, '-f', 'null', '-']
}

/** Reads the cuts and the motion out of what the scene detector printed. */
export function readPictureMotion(output: string): Pick<VideoTraces, 'cuts' | 'motion'> {
  const frames = printedFrames(output)
  return {
    cuts: frames.map(({ keys }) => Number(keys.get('lavfi.scd.time'))).filter(isNumber),
    motion: frames
      .map(({ time, keys }) => ({ time, value: Number(keys.get('lavfi.scd.mafd')) }))
      .filter(({ value }) => isNumber(value)),
  }
}

export function readingPace(shotSeconds: number): keyof typeof PACE_SHOT_SECONDS | 'fast' {
  if (shotSeconds >= PACE_SHOT_SECONDS.slow) return 'slow'
  if (shotSeconds >= PACE_SHOT_SECONDS.steady) return 'steady'
  return shotSeconds >= PACE_SHOT_SECONDS.quick ? 'quick' : 'fast'
}

/** When to take the stills that an AI is shown: spread over the shots, and closer together in the middle. */
export function readingStillSeconds(
  seconds: number,
  cuts: readonly number[],
  count = STILLS,
): readonly number[] {
  const middles = shotsBetween(cuts, seconds).map(({ from, to }) => (from + to) / 2)
  const stills = (
    middles.length < count
      ? withGapsFilled(middles, seconds, count)
      : Array.from(
          { length: count },
          (_, still) => middles[Math.floor(((still + 0.5) * middles.length) / count)],
        )
  )
    .filter(isNumber)
    .sort((one, other) => one - other)
  const middle = stills[Math.floor(stills.length / 2)] ?? 0
  const shotEnd = cuts.find(cut => cut > middle) ?? seconds
  const burst = BURST_SECONDS.map(after => middle + after).filter(time => time < shotEnd - BURST_ROOM)
  return [...stills, ...burst].sort((one, other) => one - other).map(roundTo2)
}

export function readingMeasured({
  seconds,
  fps,
  cuts: found,
  motion,
  beat,
  pictures = [],
}: VideoTraces): ReadingMeasures {
  const cuts = cutsKept(found, seconds)
  const zooms = readingZooms(pictures, cuts)
  return {
    seconds: roundTo2(seconds),
    cuts: cutNumbers(cuts, seconds),
    beat: cutsOnBeat(cuts, beat, fps),
    slowMotion: slowMotionIn({ motion, cuts, seconds, zooms }),
    zooms: { count: zooms.length, segments: zooms },
  }
}

/** The cuts in order, without those that would make a shot too short to be one. */
function cutsKept(found: readonly number[], seconds: number): readonly number[] {
  const kept: number[] = []
  for (const cut of found.toSorted((one, other) => one - other)) {
    const isShot = cut - (kept.at(-1) ?? 0) >= MIN_SHOT_SECONDS - EPSILON
    if (isShot && cut < seconds) kept.push(cut)
  }
  return kept
}

function cutNumbers(cuts: readonly number[], seconds: number): ReadingMeasures['cuts'] {
  const shots = shotsBetween(cuts, seconds).map(spanLength)
  return {
    count: cuts.length,
    perSecond: Math.round((cuts.length / seconds) * 1000) / 1000,
    shotSeconds: {
      average: roundTo2(seconds / shots.length),
      shortest: roundTo2(Math.min(...shots)),
      longest: roundTo2(Math.max(...shots)),
    },
  }
}

function cutsOnBeat(
  cuts: readonly number[],
  beat: BeatGrid | undefined,
  fps: number,
): ReadingMeasures['beat'] {
  if (!beat || beat.beats.length === 0) return { found: false }
  const { bpm, beats } = beat
  if (cuts.length === 0) return { found: true, bpm }
  const off = judgeCuts(cuts, { beats }, { on: 'beat', start: 0, fps }).length
  return { found: true, bpm, onBeatShare: roundTo2((cuts.length - off) / cuts.length) }
}

/** Adds the middle of the widest gap until there are enough. */
function withGapsFilled(middles: readonly number[], seconds: number, count: number): readonly number[] {
  const stills = [...middles]
  while (stills.length < count) {
    const gaps = shotsBetween(
      stills.toSorted((one, other) => one - other),
      seconds,
    )
    const widest = gaps.reduce((most, gap) => (spanLength(gap) > spanLength(most) ? gap : most))
    stills.push((widest.from + widest.to) / 2)
  }
  return stills
}
