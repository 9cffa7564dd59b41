import type { Limb, Pose } from './reel-poses.ts'

// Lengths are shares of the figure's standing height. It faces right, its place is the origin, and up is negative.

export type Point = readonly [x: number, y: number]
export type Bones = readonly [root: Point, joint: Point, end: Point]

export type Skeleton = Readonly<Record<'nearArm' | 'farArm' | 'nearLeg' | 'farLeg', Bones>> &
  Readonly<Record<'hip' | 'neck' | 'head', Point>> & {
    readonly headRadius: number
    /** In radians, forwards. */
    readonly lean: number
    readonly tilt: number
  }

export const LIMB_WIDTH = 0.06
export const BODY_WIDTH = 0.19

const GROWN_UP = { headRadius: 1 / 8, back: 0.35, leg: 0.37, arm: 0.3 }
const CHILD = { headRadius: 1 / 6, back: 0.32, leg: 0.32, arm: 0.26 }

export function legLength(isChild: boolean): number {
  return (isChild ? CHILD : GROWN_UP).leg
}

/** `frontal` goes from 0 in profile to 1 from the front or behind; it sets the limbs apart. */
export function skeletonOf(pose: Pose, isChild: boolean, frontal: number): Skeleton {
  const { headRadius, back, leg, arm } = isChild ? CHILD : GROWN_UP
  const depth = 1 - 0.6 * frontal
  const bonesFrom = (root: Point, [upper, lower]: Limb, length: number): Bones => {
    const joint = along(root, upper, length / 2, depth)
    return [root, joint, along(joint, lower, length / 2, depth)]
  }
  const legsAt = (y: number) => ({
    nearLeg: bonesFrom([-0.03 * frontal - 0.025, y], pose.nearLeg, leg),
    farLeg: bonesFrom([0.03 * frontal + 0.025, y], pose.farLeg, leg),
  })
  const hanging = Object.values(legsAt(0)).flatMap(bones => bones.map(([, y]) => y + LIMB_WIDTH / 2))
  const onSeat = BODY_WIDTH / 3
  const onGround = Math.max(onSeat, ...hanging)
  const hip: Point = [0, -(onGround + (onSeat - onGround) * pose.seated)]
  const neck = along(hip, 180 - pose.lean, back, depth)
  const [x, y] = along(hip, 180 - pose.lean, back - 0.075, depth)
  // Even in profile the arms hang at the body's edges: inside its outline they would read as stripes.
  const shoulder = (0.07 + 0.035 * frontal) * Math.cos(radians(pose.lean))
  return {
    ...legsAt(hip[1]),
    nearArm: bonesFrom([x - shoulder, y], pose.nearArm, arm),
    farArm: bonesFrom([x + shoulder, y], pose.farArm, arm),
    hip,
    neck,
    head: along(neck, 180 - pose.lean - pose.nod / 2, headRadius * 0.95, depth),
    headRadius,
    lean: radians(pose.lean) * depth,
    tilt: radians(pose.lean + pose.nod) * depth,
  }
}

export function radians(degrees: number): number {
  return (degrees * Math.PI) / 180
}

function along([x, y]: Point, degrees: number, length: number, depth: number): Point {
  return [x + Math.sin(radians(degrees)) * length * depth, y + Math.cos(radians(degrees)) * length]
}
