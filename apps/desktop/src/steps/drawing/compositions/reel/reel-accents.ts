import type { Context2D } from '../composition.ts'
import { about, inkedLine, inkedOval, inkedShape } from './reel-ink.ts'
import type { Point, Skeleton } from './reel-skeleton.ts'

type Accent = {
  /** On the body it lies under the near arm; on top it lies over everything. */
  readonly layer: 'body' | 'top'
  /** `flutter` swings from -1 to 1. */
  readonly paint: (context: Context2D, skeleton: Skeleton, colour: string, flutter: number) => void
}

/** What figures wear and carry. A "top" is not here: it is the colour of the body and the arms. */
export const ACCENTS = new Map<unknown, Accent>([
  ['scarf', { layer: 'top', paint: scarf }],
  ['hat', { layer: 'top', paint: headwear(-1.35, 1.35, 0.85) }],
  ['cap', { layer: 'top', paint: headwear(-0.85, 1.45, 0.6) }],
  ['bow', { layer: 'top', paint: bow }],
  [
    'shawl',
    { layer: 'top', paint: cloth('neck', [-0.07, 0.015, 0.07, 0.015, 0.125, 0.13, 0, 0.2, -0.125, 0.13]) },
  ],
  ['apron', { layer: 'body', paint: cloth('hip', [-0.02, -0.22, 0.075, -0.22, 0.11, 0.1, -0.06, 0.1]) }],
  ['bag', { layer: 'body', paint: bag }],
  ['cane', { layer: 'body', paint: cane }],
])

function scarf(context: Context2D, { neck, lean }: Skeleton, colour: string, flutter: number): void {
  about(context, neck, lean, () => {
    const tail: readonly Point[] = [
      [-0.06, 0.02],
      [-0.125, 0.06 - 0.008 * flutter],
      [-0.17 - 0.012 * flutter, 0.13 - 0.02 * flutter],
    ]
    inkedLine(context, tail, 0.042, colour)
    inkedLine(
      context,
      [
        [-0.062, 0.016],
        [0.062, 0.02],
      ],
      0.05,
      colour,
    )
  })
}

/** A dome with a brim; all three are in head radii. */
function headwear(brimFrom: number, brimTo: number, height: number): Accent['paint'] {
  return (context, { head, tilt, headRadius: radius }, colour) =>
    about(context, head, tilt, () => {
      const y = -0.55 * radius
      inkedOval(context, [0, y], 0.85 * radius, height * radius, colour, Math.PI)
      inkedLine(
        context,
        [
          [brimFrom * radius, y],
          [brimTo * radius, y],
        ],
        0.018,
        colour,
      )
    })
}

function bow(context: Context2D, { head, tilt, headRadius }: Skeleton, colour: string): void {
  about(context, head, tilt - 0.45, () => {
    const y = -headRadius
    for (const x of [-0.065, 0.065])
      inkedShape(
        context,
        [
          [0, y],
          [x, y - 0.04],
          [x, y + 0.03],
        ],
        colour,
      )
  })
}

/** `corners` are x and y in turn, from the joint that it hangs on. */
function cloth(joint: 'neck' | 'hip', corners: readonly number[]): Accent['paint'] {
  const points = corners.flatMap((x, at): Point[] => (at % 2 === 0 ? [[x, corners[at + 1] ?? 0]] : []))
  return (context, skeleton, colour) =>
    about(context, skeleton[joint], skeleton.lean, () => inkedShape(context, points, colour))
}

function bag(context: Context2D, { hip: [x, y], neck }: Skeleton, colour: string): void {
  inkedLine(
    context,
    [
      [neck[0] + 0.05, neck[1] + 0.04],
      [x - 0.09, y - 0.04],
    ],
    0.008,
    colour,
  )
  inkedOval(context, [x - 0.1, y - 0.01], 0.065, 0.052, colour)
}

function cane(
  context: Context2D,
  { farArm: [, , hand], farLeg: [, , foot] }: Skeleton,
  colour: string,
): void {
  const [x, y] = hand
  inkedLine(
    context,
    [
      [x - 0.02, y],
      [x + 0.045, y - 0.015],
      [x + 0.08, Math.max(0, foot[1])],
    ],
    0.012,
    colour,
  )
}
