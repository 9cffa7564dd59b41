import type { CoverBox } from '../compositions/reel/reel-layout.ts'
import { clamp } from '../core/clamp.ts'
import { seededRandom } from '../core/post-random.ts'
import { roundHalfEven } from '../core/rounding.ts'

const CHANNELS = 3
const GRAIN_SHARE = 0.15
/** The grain is measured on rows this near the boxes' middle, as a share of the height. */
const RING_BAND = 0.1
const NOISE_SEED = 7
const KNOWN_FLOOR = 1e-6

type Size = { readonly width: number; readonly height: number }

/** One size of the picture: for each pixel, how many known pixels it stands for and the sum of their colours. */
type Level = Size & { readonly known: Float64Array; readonly sums: Float64Array }

/** How far each pixel is painted over, from 0 to 1, and the mean row of the boxes' own pixels. */
type Mask = { readonly softness: Float64Array; readonly middleRow: number | undefined }

/** Paints boxes of an RGB picture over with the colours around them, feathered and as grainy as the picture. */
export function coverPainting(
  rgb: Uint8Array,
  width: number,
  height: number,
  boxes: readonly CoverBox[],
  feather: number,
): Uint8Array {
  if (boxes.length === 0) return rgb
  const mask = maskOf(boxes, { width, height }, feather)
  const filled = pullPush(rgb, mask.softness, width, height)
  const grain = GRAIN_SHARE * spreadAround(rgb, mask, { width, height })
  const noise = normals(NOISE_SEED)
  return rgb.map((own, at) => {
    const share = mask.softness[Math.floor(at / CHANNELS)] ?? 0
    return clamp(own * (1 - share) + ((filled[at] ?? 0) + noise() * grain) * share, 0, 255)
  })
}

/** Fills the pixels whose mark in `holes` is not 0, by halving the picture until none is left and growing it again. */
export function pullPush(
  colours: ArrayLike<number>,
  holes: ArrayLike<number>,
  width: number,
  height: number,
): Float64Array {
  const known = new Float64Array(holes).map(hole => (hole ? 0 : 1))
  const sums = new Float64Array(colours).map((value, at) => value * (known[Math.floor(at / CHANNELS)] ?? 0))
  return filledColours({ width, height, known, sums })
}

/** Draws standard normal numbers, the same ones for the same seed (Box-Muller). */
export function normals(seed: number): () => number {
  const uniform = seededRandom(seed)
  return () => Math.sqrt(-2 * Math.log(1 - uniform())) * Math.cos(2 * Math.PI * uniform())
}

function maskOf(boxes: readonly CoverBox[], { width, height }: Size, feather: number): Mask {
  const softness = new Float64Array(width * height)
  const covered = new Uint8Array(width * height)
  for (const { x, y, w, h } of boxes) {
    const [left, top] = [Math.trunc(x * width), Math.trunc(y * height)]
    const [right, bottom] = [roundHalfEven((x + w) * width), roundHalfEven((y + h) * height)]
    for (let row = 0; row < height; row++) {
      const down = Math.max(top - row, row - bottom, 0)
      if (down >= feather) continue
      for (let column = 0; column < width; column++) {
        const at = row * width + column
        const across = Math.max(left - column, column - right, 0)
        softness[at] = Math.max(softness[at] ?? 0, 1 - Math.hypot(across, down) / feather)
        if (column >= left && column < right && row >= top && row < bottom) covered[at] = 1
      }
    }
  }
  const count = covered.reduce((sum, mark) => sum + mark, 0)
  const rows = covered.reduce((sum, mark, at) => sum + mark * Math.floor(at / width), 0)
  return { softness, middleRow: count > 0 ? rows / count : undefined }
}

/** The standard deviation of the untouched colours at the boxes' height. */
function spreadAround(rgb: Uint8Array, { softness, middleRow }: Mask, { width, height }: Size): number {
  const isNear = (row: number) => middleRow === undefined || Math.abs(row - middleRow) < RING_BAND * height
  const ring = new Uint32Array(softness.length)
    .map((_, at) => at)
    .filter(at => softness[at] === 0 && isNear(Math.floor(at / width)))
  if (ring.length === 0) return 0
  let squares = 0
  for (let channel = 0; channel < CHANNELS; channel++) {
    const values = ring.map(at => rgb[at * CHANNELS + channel] ?? 0)
    const mean = values.reduce((sum, value) => sum + value, 0) / ring.length
    squares += values.reduce((sum, value) => sum + (value - mean) ** 2, 0)
  }
  return Math.sqrt(squares / (CHANNELS * ring.length))
}

function filledColours(level: Level): Float64Array {
  const { width, height, known, sums } = level
  const colours = sums.map((sum, at) => sum / Math.max(known[Math.floor(at / CHANNELS)] ?? 0, KNOWN_FLOOR))
  if (Math.min(width, height) <= 2 || !known.includes(0)) return colours

  const coarser = halved(level)
  const coarse = filledColours(coarser)
  for (const [at, count] of known.entries()) {
    if (count > 0) continue
    const [x, y] = [at % width, Math.floor(at / width)]
    const parents = [
      parentOf(x, y, coarser),
      parentOf(x, Math.max(y - 1, 0), coarser),
      parentOf(x, Math.min(y + 1, height - 1), coarser),
      parentOf(Math.max(x - 1, 0), y, coarser),
      parentOf(Math.min(x + 1, width - 1), y, coarser),
    ]
    for (let channel = 0; channel < CHANNELS; channel++) {
      const sum = parents.reduce((total, parent) => total + (coarse[parent * CHANNELS + channel] ?? 0), 0)
      colours[at * CHANNELS + channel] = sum / parents.length
    }
  }
  return colours
}

function halved(level: Level): Level {
  const size = { width: Math.ceil(level.width / 2), height: Math.ceil(level.height / 2) }
  const known = new Float64Array(size.width * size.height)
  const sums = new Float64Array(known.length * CHANNELS)
  for (const [at, count] of level.known.entries()) {
    const parent = parentOf(at % level.width, Math.floor(at / level.width), size)
    known[parent] = (known[parent] ?? 0) + count
    for (let channel = 0; channel < CHANNELS; channel++) {
      const into = parent * CHANNELS + channel
      sums[into] = (sums[into] ?? 0) + (level.sums[at * CHANNELS + channel] ?? 0)
    }
  }
  return { ...size, known, sums }
}

function parentOf(x: number, y: number, coarser: Size): number {
  return Math.floor(y / 2) * coarser.width + Math.floor(x / 2)
}
