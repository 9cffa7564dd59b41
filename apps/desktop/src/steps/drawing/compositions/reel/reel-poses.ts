import { between } from '../composition-easing.ts'

/** A limb's two bones, in degrees from straight down; forwards is positive. */
export type Limb = readonly [upper: number, lower: number]

export type Pose = {
  /** Degrees forwards: of the back from upright, and of the head from the back. */
  readonly lean: number
  readonly nod: number
  readonly nearArm: Limb
  readonly farArm: Limb
  readonly nearLeg: Limb
  readonly farLeg: Limb
  /** 1 when the figure's place is the seat under its hips, 0 when it is the ground. */
  readonly seated: number
  /** The size of what its hands hold, as a share of its height. */
  readonly holds: number
}

const STAND: Pose = {
  lean: 0,
  nod: 0,
  nearArm: [-16, -4],
  farArm: [10, 18],
  nearLeg: [-4, -4],
  farLeg: [5, 3],
  seated: 0,
  holds: 0,
}
const SIT: Pose = {
  ...STAND,
  nearArm: [12, 62],
  farArm: [22, 68],
  nearLeg: [86, 0],
  farLeg: [92, 14],
  seated: 1,
}
const ON_GROUND: Pose = {
  ...STAND,
  lean: 4,
  nearArm: [42, 92],
  farArm: [20, 70],
  nearLeg: [132, 38],
  farLeg: [122, 50],
}
const HANDS_UP: Partial<Pose> = { nearArm: [38, 106], farArm: [-4, 112] }

const POSES = new Map<string, Pose>([
  ['stand_lookup', { ...STAND, lean: -5, nod: -26 }],
  ['stand_hunch', { ...STAND, lean: 16, nod: 26, nearArm: [2, 2], farArm: [10, 8] }],
  ['wave', { ...STAND, lean: -3, farArm: [105, 160] }],
  ['reach', { ...STAND, lean: 8, farArm: [88, 96], farLeg: [16, 4], nearLeg: [-10, -12] }],
  ['hold', { ...STAND, ...HANDS_UP, nod: 12, holds: 0.06 }],
  ['carry', { ...STAND, lean: -6, nearArm: [22, 84], farArm: [32, 88], holds: 0.17 }],
  [
    'lean',
    { ...STAND, lean: -11, nod: 8, nearArm: [6, 96], farArm: [8, -70], nearLeg: [14, 12], farLeg: [22, -6] },
  ],
  [
    'walk',
    { ...STAND, lean: 4, nearArm: [-22, -6], farArm: [22, 44], nearLeg: [20, 14], farLeg: [-14, -30] },
  ],
  ['sit', SIT],
  ['sit_hunch', { ...SIT, lean: 28, nod: 24, nearArm: [8, 70], farArm: [16, 78] }],
  ['sit_lookup', { ...SIT, lean: -8, nod: -26 }],
  ['sit_cup', { ...SIT, ...HANDS_UP, nod: 6, holds: 0.07 }],
  ['sit_phone', { ...SIT, lean: 10, nod: 26, farArm: [-8, 112], nearArm: [36, 108], holds: 0.045 }],
  ['sit_ground', ON_GROUND],
  [
    'sit_ground_lookup',
    { ...ON_GROUND, lean: -20, nod: -16, nearArm: [-26, -18], farArm: [-18, -10], farLeg: [104, 72] },
  ],
  [
    'crouch',
    {
      ...STAND,
      lean: 32,
      nod: -8,
      nearArm: [18, 50],
      farArm: [32, 44],
      nearLeg: [88, -42],
      farLeg: [100, -28],
    },
  ],
  ['kneel', { ...STAND, lean: 3, nod: 8, nearArm: [8, 44], nearLeg: [12, -90], farLeg: [22, -88] }],
  [
    'lie',
    {
      ...STAND,
      lean: -84,
      nod: 14,
      nearArm: [84, 96],
      farArm: [96, 110],
      nearLeg: [90, 90],
      farLeg: [116, 62],
    },
  ],
])

/** How far a leg swings to each side. */
export const STRIDE_DEGREES = 22

/** A pose that nobody knows stands. */
export function poseNamed(name: string): Pose {
  return POSES.get(name) ?? STAND
}

export function blended(from: Pose, to: Pose, share: number): Pose {
  const mix = (key: 'lean' | 'nod' | 'seated' | 'holds') => between(from[key], to[key], share)
  const limb = (key: 'nearArm' | 'farArm' | 'nearLeg' | 'farLeg'): Limb => [
    between(from[key][0], to[key][0], share),
    between(from[key][1], to[key][1], share),
  ]
  return {
    lean: mix('lean'),
    nod: mix('nod'),
    seated: mix('seated'),
    holds: mix('holds'),
    nearArm: limb('nearArm'),
    farArm: limb('farArm'),
    nearLeg: limb('nearLeg'),
    farLeg: limb('farLeg'),
  }
}

/** The pose after so many steps. The foot on the ground moves back at an even speed, so it does not slide. */
export function walking(base: Pose, steps: number): Pose {
  const [nearLeg, farLeg] = [legAfter(steps), legAfter(steps + 1)]
  const swing = Math.cos(Math.PI * steps) * STRIDE_DEGREES
  const arms: Partial<Pose> =
    base.holds > 0 ? {} : { nearArm: [-swing, 18 - swing], farArm: [swing, 18 + swing] }
  return { ...base, ...arms, lean: 4, seated: 0, nearLeg, farLeg }
}

function legAfter(steps: number): Limb {
  const phase = steps % 2
  const ahead = phase < 1 ? 1 - 2 * phase : 2 * phase - 3
  const angle = (Math.asin(ahead * Math.sin((STRIDE_DEGREES * Math.PI) / 180)) * 180) / Math.PI
  const bend = phase < 1 ? 0 : Math.sin(Math.PI * (phase - 1))
  return [angle + 16 * bend, angle - 30 * bend]
}
