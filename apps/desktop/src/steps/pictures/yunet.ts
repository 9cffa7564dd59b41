/** The input and the outputs of the YuNet face model. */
import { clamp } from '@vellora/records/core/clamp.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../../base/worded-error.ts'
import { colourPlanes } from './colour-planes.ts'

/** A box in pixels, from its top left, with a score from 0 to 1. */
export type FoundFace = {
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
  readonly score: number
}

type Outputs = Readonly<Record<string, Float32Array>>

export const YUNET_SIDE = 640
export const YUNET_FRAME_BYTES = YUNET_SIDE * YUNET_SIDE * 3

const YUNET_STRIDES = [8, 16, 32]
const YUNET_SCORE = 0.9
const YUNET_OVERLAP = 0.3

/** How many numbers each output holds, by its name. */
export const YUNET_OUTPUTS: ReadonlyMap<string, number> = new Map(
  YUNET_STRIDES.flatMap(stride => {
    // One cell for each step of the stride: stride 8 gives 80 by 80, so 6400 cells and 25600 box
    // numbers.
    const cells = (YUNET_SIDE / stride) ** 2
    return [
      [`cls_${stride}`, cells],
      [`obj_${stride}`, cells],
      [`bbox_${stride}`, 4 * cells],
    ]
  }),
)

/** How a frame is shrunk into the top left of the model's square. */
export function yunetPlacement(width: number, height: number) {
  // The longer side fills the square: 1920 by 1080 gets a scale of 1/3 and becomes 640 by 360. A
  // smaller frame is enlarged. Dividing a found box by `scale` leads back to the frame's own
  // pixels.
  const scale = YUNET_SIDE / Math.max(width, height)
  // The lower bound keeps a very thin frame from vanishing: a side of 1 beside one of 2000 would
  // round to 0.
  const shown = (length: number) => clamp(Math.round(length * scale), 1, YUNET_SIDE)
  return { scale, width: shown(width), height: shown(height) }
}

export function yunetInput(bgr: Uint8Array): Float32Array {
  if (bgr.length !== YUNET_FRAME_BYTES) {
    throw new WordedError(
      sentence(
        'The picture for the face finder has {length} bytes, and {expected} were expected (640 by 640, three colours).',
        { length: bgr.length, expected: YUNET_FRAME_BYTES },
      ),
    )
  }
  // The values go in as they are, from 0 to 255, not scaled down to 1.
  return colourPlanes(bgr, byte => byte)
}

export function yunetOutputs(tensors: Readonly<Record<string, { readonly data: unknown }>>): Outputs {
  return Object.fromEntries(
    Array.from(YUNET_OUTPUTS, ([name, count]) => {
      const data = tensors[name]?.data
      // Checking the exact length here lets the decoding go through the cells without running past
      // the end.
      if (data instanceof Float32Array && data.length === count) return [name, data]
      const is = data instanceof Float32Array ? data.length : 'not numbers'
      throw new WordedError(
        sentence('The face finder gave no usable {name} (it should be {count} numbers, and is {is}).', {
          name,
          count,
          is,
        }),
      )
    }),
  )
}

/** The faces in the pixels of the model's square. */
export function decodeYunet(
  outputs: Outputs,
  leastScore = YUNET_SCORE,
  overlap = YUNET_OVERLAP,
): readonly FoundFace[] {
  return nonMaxSuppression(
    YUNET_STRIDES.flatMap(stride => facesOnGrid(outputs, stride, leastScore)),
    overlap,
  )
}

/** Keeps the best of the boxes that show one face. */
export function nonMaxSuppression(
  faces: readonly FoundFace[],
  threshold = YUNET_OVERLAP,
): readonly FoundFace[] {
  const kept: FoundFace[] = []
  // Best first, so that each box is compared only with better ones already kept. `toSorted` leaves
  // the caller's list as it was.
  for (const face of faces.toSorted((one, other) => other.score - one.score)) {
    // Two boxes of 100 by 100, one moved 50 to the side, share 5000 of 15000. That is 0.33, above
    // 0.3, so the weaker one goes.
    if (kept.every(better => overlapOf(face, better) <= threshold)) kept.push(face)
  }
  return kept
}

function facesOnGrid(outputs: Outputs, stride: number, leastScore: number): readonly FoundFace[] {
  const [cls, obj, bbox] = ['cls', 'obj', 'bbox'].map(kind => outputs[`${kind}_${stride}`])
  if (!cls || !obj || !bbox) {
    throw new WordedError(
      sentence("The face finder's answer has no cls_{stride}, obj_{stride} or bbox_{stride}.", { stride }),
    )
  }
  const columns = YUNET_SIDE / stride
  return Array.from(cls).flatMap((likeness, cell) => {
    // The geometric mean of both outputs: 1 and 0.64 give 0.8, which the usual least score of 0.9
    // turns down.
    const score = Math.sqrt(clamp(likeness, 0, 1) * clamp(obj[cell] ?? 0, 0, 1))
    // Written as a negation so that a score of NaN is turned down too.
    if (!(score >= leastScore)) return []
    const [dx = 0, dy = 0, dw = 0, dh = 0] = bbox.subarray(cell * 4, cell * 4 + 4)
    // The sizes are logarithms in units of the stride, so 0 means one stride and the result cannot
    // be negative.
    const [w, h] = [Math.exp(dw) * stride, Math.exp(dh) * stride]
    // The offsets place the box's centre, and half its size leads to the corner. At stride 8, cell
    // 83 is column 3 of row 1: with `dx` 0.5 and `w` 8 the centre is at 28 and `x` is 24.
    const x = ((cell % columns) + dx) * stride - w / 2
    const y = (Math.floor(cell / columns) + dy) * stride - h / 2
    return [{ x, y, w, h, score }]
  })
}

/** The area that two boxes share, over the area of their union. */
function overlapOf(one: FoundFace, other: FoundFace): number {
  const across = Math.min(one.x + one.w, other.x + other.w) - Math.max(one.x, other.x)
  const down = Math.min(one.y + one.h, other.y + other.h) - Math.max(one.y, other.y)
  // Boxes apart in both directions would otherwise multiply two negative numbers into a shared
  // area.
  if (across <= 0 || down <= 0) return 0
  return (across * down) / (one.w * one.h + other.w * other.h - across * down)
}
