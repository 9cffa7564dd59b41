import { roundTo2 } from '../core/rounding.ts'
import { EPSILON } from './code-measures.ts'
import { type ReadingSpan, shotsBetween, spanLength } from './reference/reading-spans.ts'

/** How much a frame differs from the one before. */
export type MotionSample = { readonly time: number; readonly value: number }

/** A frame repeats the one before when it changes far less than the frames around it, and those do change. */
const REPEAT_DIP = 0.25
const SLOW_MIN_MOTION = 0.1

/** The share of repeated frames that makes a part slow. */
const SLOW_REPEAT_SHARE = 0.25

/** How near two slow parts are that follow one another. */
const TOUCHING_SECONDS = 1e-6

type Traces = {
  readonly motion: readonly MotionSample[]
  readonly cuts: readonly number[]
  readonly seconds: number
  /** Parts that zoom, which look slow but are not. */
  readonly zooms: readonly ReadingSpan[]
}

/** Finds the parts of a video that are slowed down: footage that is slowed repeats its frames. */
export function slowMotionIn({ motion, cuts, seconds, zooms }: Traces): {
  readonly share: number
  readonly segments: readonly ReadingSpan[]
} {
  const samples = samplesBesideCuts(motion, cuts)
  const isSlow = (part: ReadingSpan) => {
    const inside = samples.filter(({ time }) => time >= part.from - EPSILON && time < part.to - EPSILON)
    const repeats = inside.filter(({ isRepeat }) => isRepeat).length
    return inside.length > 0 && repeats / inside.length >= SLOW_REPEAT_SHARE && !zoomsMostly(part, zooms)
  }
  const segments = joined(shotsBetween(cuts, seconds).flatMap(wholeSecondsOf).filter(isSlow)).map(
    ({ from, to }) => ({ from: roundTo2(from), to: roundTo2(to) }),
  )
  const slow = segments.reduce((sum, segment) => sum + spanLength(segment), 0)
  return { share: roundTo2(slow / seconds), segments }
}

/** The samples that no cut disturbs, and which of them repeat a frame. */
function samplesBesideCuts(
  motion: readonly MotionSample[],
  cuts: readonly number[],
): readonly { readonly time: number; readonly isRepeat: boolean }[] {
  const first = motion[0]?.time ?? 0
  const frame = motion.length > 1 ? ((motion.at(-1)?.time ?? first) - first) / (motion.length - 1) : 0
  const beside = motion.map(sample =>
    cuts.some(cut => Math.abs(cut - sample.time) < 1.5 * frame) ? undefined : sample,
  )
  return beside.flatMap((sample, index) => {
    if (!sample) return []
    const around = Math.max(beside[index - 1]?.value ?? 0, beside[index + 1]?.value ?? 0)
    const isRepeat = around >= SLOW_MIN_MOTION && sample.value < around * REPEAT_DIP
    return [{ time: sample.time, isRepeat }]
  })
}

/** Parts of equal length, of about a second each; a shorter shot has none. */
function wholeSecondsOf(shot: ReadingSpan): readonly ReadingSpan[] {
  const count = Math.floor(spanLength(shot) + EPSILON)
  const length = spanLength(shot) / count
  return Array.from({ length: Math.max(0, count) }, (_, part) => ({
    from: shot.from + part * length,
    to: shot.from + (part + 1) * length,
  }))
}

function zoomsMostly(part: ReadingSpan, zooms: readonly ReadingSpan[]): boolean {
  return zooms.some(({ from, to }) => {
    return Math.min(to, part.to) - Math.max(from, part.from) > spanLength(part) / 2
  })
}

function joined(parts: readonly ReadingSpan[]): readonly ReadingSpan[] {
  const segments: ReadingSpan[] = []
  for (const part of parts) {
    const last = segments.at(-1)
    const goesOn = last && Math.abs(last.to - part.from) <= TOUCHING_SECONDS
    if (goesOn) segments[segments.length - 1] = { from: last.from, to: part.to }
    else segments.push(part)
  }
  return segments
}
