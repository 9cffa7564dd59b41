import { clamp } from '../../core/clamp.ts'
import { mediaInput } from '../../core/media-input.ts'
import { roundTo2 } from '../../core/rounding.ts'
import { sumOf } from '../../core/sums.ts'
import { EPSILON } from '../code-measures.ts'

/** The side of the small grey frames in which zooms are looked for, in pixels, and how many there are a second. */
export const ZOOM_SIZE = 64
const ZOOM_FPS = 6
const FRAME_BYTES = ZOOM_SIZE * ZOOM_SIZE

/** The changes of scale that are tried from one frame to the next. */
const ZOOM_STEP = 0.002
const ZOOM_STEPS_MOST = 30

/** A zoom changes the scale at least so much in all, and lasts so many seconds. */
const ZOOM_MIN_CHANGE = 0.05
const ZOOM_MIN_SECONDS = 0.8

/** How much better than no zoom a scale has to fit. */
const ZOOM_BETTER = 0.1

/** The frames' edges, which a zoom pushes out of the picture, are not compared. */
const ZOOM_MARGIN = 0.14
const FIRST = Math.floor(ZOOM_SIZE * ZOOM_MARGIN)
const INNER = ZOOM_SIZE - 2 * FIRST
const CENTRE = (ZOOM_SIZE - 1) / 2

/** A frame whose greys differ less shows no zoom. */
const ZOOM_FLAT = 3

/** A stretch of a video over which it zooms, in seconds. */
export type ZoomSpan = { readonly from: number; readonly to: number; readonly direction: 'in' | 'out' }

/** Where each inner column, and each inner row, of a frame lies in the frame before it. */
type Sampling = readonly { readonly low: number; readonly high: number; readonly share: number }[]

const UNCHANGED = samplingAt(1)
const SCALES = Array.from({ length: 2 * ZOOM_STEPS_MOST + 1 }, (_, index) => index - ZOOM_STEPS_MOST)
  .filter(steps => steps !== 0)
  .map(steps => 1 + steps * ZOOM_STEP)
  .map(scale => ({ scale, sampling: samplingAt(scale) }))

/** FFmpeg's arguments that write a video as small grey frames, one byte a pixel. */
export function readingZoomArguments(video: string, output: string): readonly string[] {
  const filters = `fps=${ZOOM_FPS},scale=${ZOOM_SIZE}:${ZOOM_SIZE}:flags=area,format=gray`
  const input = ['-y', '-v', 'error', '-nostats', ...mediaInput(video)]
  return [...input, '-an', '-vf', filters, '-f', 'rawvideo', output]
}

/** Finds the zooms of a video in its grey frames. No zoom goes on over a cut. */
export function readingZooms(frames: ArrayLike<number>, cuts: readonly number[]): readonly ZoomSpan[] {
  const count = Math.floor(frames.length / FRAME_BYTES)
  const shots = Array.from({ length: count }, (_, frame) => shotAt(frame / ZOOM_FPS, cuts))
  const found = shots
    .slice(1)
    .map((shot, frame) => (shot === shots[frame] ? Math.log(scaleBetween(frames, frame, frame + 1)) : 0))
  const moves = found.map((move, index) => withoutFlicker(found[index - 1], move, found[index + 1]))
  const zooms: ZoomSpan[] = []
  let start = 0
  while (start < moves.length) {
    const end = runEnd(moves, shots, start)
    const total = sumOf(moves.slice(start, end))
    const lasts = (end - start) / ZOOM_FPS >= ZOOM_MIN_SECONDS - EPSILON
    if (lasts && Math.abs(Math.exp(total) - 1) >= ZOOM_MIN_CHANGE) {
      zooms.push({
        from: roundTo2(start / ZOOM_FPS),
        to: roundTo2(end / ZOOM_FPS),
        direction: total > 0 ? 'in' : 'out',
      })
    }
    start = end
  }
  return zooms
}

/** The scale at which an earlier frame looks most like a later one; 1 when none is clearly better. */
function scaleBetween(frames: ArrayLike<number>, earlier: number, later: number): number {
  if (isFlat(frames, later)) return 1
  const still = differenceAt(UNCHANGED, frames, earlier, later)
  let best = { scale: 1, difference: still }
  for (const { scale, sampling } of SCALES) {
    const difference = differenceAt(sampling, frames, earlier, later)
    if (difference < best.difference) best = { scale, difference }
  }
  return best.difference <= still * (1 - ZOOM_BETTER) ? best.scale : 1
}

/** The mean squared difference between a frame and an earlier one that is scaled. */
function differenceAt(sampling: Sampling, frames: ArrayLike<number>, earlier: number, later: number): number {
  const before = earlier * FRAME_BYTES
  let after = later * FRAME_BYTES + FIRST * ZOOM_SIZE + FIRST
  let sum = 0
  for (const row of sampling) {
    const [upper, lower] = [before + row.low * ZOOM_SIZE, before + row.high * ZOOM_SIZE]
    for (const { low, high, share } of sampling) {
      const above = between(frames[upper + low] ?? 0, frames[upper + high] ?? 0, share)
      const below = between(frames[lower + low] ?? 0, frames[lower + high] ?? 0, share)
      sum += ((frames[after] ?? 0) - between(above, below, row.share)) ** 2
      after += 1
    }
    after += ZOOM_SIZE - INNER
  }
  return sum / INNER ** 2
}

function samplingAt(scale: number): Sampling {
  return Array.from({ length: INNER }, (_, index) => {
    const place = CENTRE + (FIRST + index - CENTRE) / scale
    const low = Math.floor(place)
    return { low: inFrame(low), high: inFrame(low + 1), share: place - low }
  })
}

function isFlat(frames: ArrayLike<number>, frame: number): boolean {
  let [sum, squares] = [0, 0]
  for (let row = FIRST; row < FIRST + INNER; row += 1) {
    for (let column = FIRST; column < FIRST + INNER; column += 1) {
      const grey = frames[frame * FRAME_BYTES + row * ZOOM_SIZE + column] ?? 0
      sum += grey
      squares += grey ** 2
    }
  }
  const mean = sum / INNER ** 2
  return squares / INNER ** 2 - mean ** 2 < ZOOM_FLAT ** 2
}

/** Where the moves that go one way within one shot end. */
function runEnd(moves: readonly number[], shots: readonly number[], start: number): number {
  const way = Math.sign(moves[start] ?? 0)
  let end = start + 1
  while (end < moves.length && Math.sign(moves[end] ?? 0) === way && shots[end] === shots[start]) end += 1
  return end
}

/** A single move that goes another way than both its neighbours is taken to go with them. */
function withoutFlicker(before: number | undefined, move: number, after: number | undefined): number {
  if (before === undefined || after === undefined) return move
  const way = Math.sign(before)
  return way === Math.sign(after) && way !== Math.sign(move) ? (before + after) / 2 : move
}

function shotAt(time: number, cuts: readonly number[]): number {
  return cuts.filter(cut => cut <= time + EPSILON).length
}

function inFrame(place: number): number {
  return clamp(place, 0, ZOOM_SIZE - 1)
}

function between(one: number, other: number, share: number): number {
  return one + (other - one) * share
}
