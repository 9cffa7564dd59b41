import type { FrameBox } from '@vellora/records/compositions/reel/reel-props.ts'
import type { Context2D } from '../composition.ts'
import { between } from '../composition-easing.ts'
import type { Puffs } from './reel-puffs.ts'

/** One particle: its place among its kind, and three numbers of its own; all from 0 to 1. */
export type Seed = Readonly<Record<'turn' | 'a' | 'b' | 'c', number>>

type Scene = {
  readonly context: Context2D
  /** In pixels. For a kind with a source, `x` and `y` are that point. */
  readonly box: FrameBox
  readonly seconds: number
  readonly puffs: Puffs
  /** Sets the opacity of what is painted next about a point; it is less near the words. */
  readonly fade: (opacity: number, x: number, y: number) => void
}

type Paint = (scene: Scene, seed: Seed) => void

/** `box` is where it goes as far as the layout does not say, in shares of the frame. */
type LifeKind = { readonly count: number; readonly box: FrameBox; readonly paint: Paint }

const TURN = 2 * Math.PI
const WHITE = '255,252,244'
const WARM = '255,206,128'

const WHOLE = { x: 0, y: 0, w: 1, h: 1 }
const LOWER = { x: 0.05, y: 0.5, w: 0.9, h: 0.42 }
const SOURCE = { x: 0.5, y: 0.7, w: 0.1, h: 0.1 }

export const LIFE_KINDS = new Map<string, LifeKind>([
  ['smoke', { count: 20, box: SOURCE, paint: rising('222,216,210', { height: 300, width: 70, seconds: 7 }) }],
  ['steam', { count: 14, box: SOURCE, paint: rising(WHITE, { height: 150, width: 30, seconds: 3.5 }) }],
  ['glow', { count: 1, box: SOURCE, paint: glow }],
  ['rays', { count: 4, box: { x: 0.8, y: 0.1, w: 0, h: 0.7 }, paint: ray }],
  ['mist', { count: 6, box: { ...WHOLE, y: 0.62 }, paint: mist }],
  ['clouds', { count: 4, box: { ...WHOLE, h: 0.18 }, paint: cloud }],
  ['light', { count: 1, box: LOWER, paint: sunPatch }],
  ['shimmer', { count: 34, box: { x: 0.1, y: 0.62, w: 0.8, h: 0.08 }, paint: glint }],
  ['birds', { count: 4, box: { ...WHOLE, y: 0.07, h: 0.08 }, paint: bird }],
  ['snow', { count: 80, box: WHOLE, paint: falling(90, 26, flake) }],
  ['rain', { count: 80, box: WHOLE, paint: falling(1300, 0, streak) }],
  ['petals', { count: 28, box: WHOLE, paint: falling(80, 50, tumbling(['#f3d3d2', '#e6b5b6'], 11)) }],
  [
    'leaves',
    { count: 20, box: WHOLE, paint: falling(110, 60, tumbling(['#c98a3b', '#a8672f', '#d4ab52'], 15)) },
  ],
  ['dust', { count: 30, box: LOWER, paint: wandering(WHITE, { size: 6, opacity: 0.55, rise: 3 }) }],
  [
    'fireflies',
    { count: 18, box: LOWER, paint: wandering('244,232,140', { size: 11, opacity: 1, rise: 0 }) },
  ],
  ['embers', { count: 22, box: LOWER, paint: wandering('255,160,70', { size: 7, opacity: 1, rise: 55 }) }],
])

function rising(colour: string, plume: Readonly<Record<'height' | 'width' | 'seconds', number>>): Paint {
  return ({ context, box, seconds, puffs, fade }, { turn, a, b }) => {
    const age = wrapped(turn + seconds / plume.seconds)
    const x = box.x + plume.width * age * (0.9 * age + 0.6 * Math.sin(5 * age + a * TURN))
    const y = box.y - plume.height * age
    fade(between(0.3, 0.45, b) * Math.min(1, age * 10) * (1 - age), x, y)
    puffs(context, colour, x, y, plume.width * between(0.25, 1.2, age))
  }
}

function glow({ context, box: { x, y, w }, seconds, puffs, fade }: Scene, { a }: Seed): void {
  const flicker = 1 + 0.04 * (Math.sin(7.3 * seconds + a * TURN) + Math.sin(12.1 * seconds))
  context.globalCompositeOperation = 'screen'
  fade(0.5 * flicker, x, y)
  puffs(context, WARM, x, y, 1.6 * w * flicker)
}

/** Shafts fan out from the light, leaning towards the middle of the frame. */
function ray({ context, box, seconds, puffs, fade }: Scene, { turn, a, b }: Seed): void {
  const angle = (box.x / 1080 - 0.5) * 1.1 + (turn - 0.4) * 0.55 + 0.015 * Math.sin(0.4 * seconds + a * TURN)
  fade(0.13 + 0.04 * Math.sin(0.7 * seconds + b * TURN), box.x, box.y + box.h)
  context.translate(box.x, box.y)
  context.rotate(angle)
  puffs(context, '255,236,190', 0, box.h * 0.55, between(40, 80, b), box.h * 0.55)
}

/** Two bands that slide in opposite directions. */
function mist({ context, box, seconds, puffs, fade }: Scene, { turn, a }: Seed): void {
  const band = turn < 0.5 ? -1 : 1
  const across = box.w * 0.45
  const x =
    box.x - across + wrapped(2 * turn + (band * 10 * seconds) / (box.w + 2 * across)) * (box.w + 2 * across)
  const y = box.y + band * 35 + 20 * a
  fade(0.3, x, y)
  puffs(context, '236,238,238', x, y, across, 70)
}

function cloud({ context, box, seconds, puffs, fade }: Scene, { turn, a, b }: Seed): void {
  const across = between(200, 300, a)
  const span = box.w + 2 * across
  const x = box.x - across + wrapped(turn + (between(7, 13, a) * seconds) / span) * span
  const y = box.y + box.h * between(0.2, 0.9, b)
  fade(0.16, x, y)
  puffs(context, WHITE, x, y, across, across * 0.22)
}

/** Sunlight that wanders over the land. */
function sunPatch({ context, box, seconds, puffs, fade }: Scene, { a }: Seed): void {
  const x = box.x + box.w * (0.5 + 0.4 * Math.sin(0.15 * seconds + a * TURN))
  const y = box.y + box.h * 0.6
  fade(0.1, x, y)
  puffs(context, WARM, x, y, box.w * 0.45, box.h * 0.3)
}

function glint({ context, box, seconds, puffs, fade }: Scene, { a, b, c }: Seed): void {
  const x = box.x + box.w * a + 6 * Math.sin(seconds + c * TURN)
  const y = box.y + box.h * b
  fade(0.8 * Math.sin(between(1.4, 2.6, a) * seconds + c * TURN) ** 3, x, y)
  puffs(context, WHITE, x, y, between(16, 42, b), 3.5)
}

function bird({ context, box, seconds, fade }: Scene, { turn, a, b, c }: Seed): void {
  const span = box.w + 80
  const x = box.x - 40 + wrapped(0.3 * turn + 0.05 * a + (42 * seconds) / span) * span
  const y = box.y + box.h * b + 5 * Math.sin(seconds + c * TURN)
  const wing = between(13, 20, a)
  const lift = wing * 0.55 * Math.sin(between(6, 8, b) * seconds + c * TURN)
  fade(0.7, x, y)
  context.strokeStyle = '#34323c'
  context.lineWidth = 3
  context.lineCap = 'round'
  context.beginPath()
  context.moveTo(x - wing, y - lift)
  context.quadraticCurveTo(x - wing / 2, y - wing * 0.4 - lift / 2, x, y)
  context.quadraticCurveTo(x + wing / 2, y - wing * 0.4 - lift / 2, x + wing, y - lift)
  context.stroke()
}

/** Things that fall at three depths: nearer ones are larger, faster and clearer. `shape` paints about the origin. */
function falling(speed: number, sway: number, shape: Paint): Paint {
  return (scene, seed) => {
    const { context, box, seconds, fade } = scene
    const near = between(0.5, 1.1, Math.floor(seed.turn * 3) / 2)
    const fallen = wrapped(seed.b + (speed * near * seconds) / Math.max(1, box.h))
    const x = box.x + box.w * seed.a + sway * near * Math.sin(0.9 * seconds + seed.c * TURN)
    const y = box.y + box.h * fallen
    fade(near * 0.85 * awayFromEnds(fallen), x, y)
    context.translate(x, y)
    context.scale(near, near)
    shape(scene, seed)
  }
}

function flake({ context, puffs }: Scene): void {
  puffs(context, WHITE, 0, 0, 10)
}

function streak({ context, puffs }: Scene): void {
  context.globalAlpha *= 0.6
  puffs(context, '226,234,242', 0, 0, 2.5, 46)
}

function tumbling(colours: readonly string[], length: number): Paint {
  return ({ context, seconds }, { a, b, c }) => {
    const girth = length * (0.15 + 0.7 * Math.abs(Math.sin(between(1.2, 2.4, a) * seconds + b * TURN)))
    context.rotate(between(-1.4, 1.4, b) * seconds + c * TURN)
    context.fillStyle = colours[Math.floor(c * colours.length)] ?? ''
    context.beginPath()
    context.moveTo(-length, 0)
    context.quadraticCurveTo(0, -girth, length, 0)
    context.quadraticCurveTo(0, girth, -length, 0)
    context.fill()
  }
}

/** `rise` is in pixels a second. */
function wandering(colour: string, look: Readonly<Record<'size' | 'opacity' | 'rise', number>>): Paint {
  return ({ context, box, seconds, puffs, fade }, { turn, a, b, c }) => {
    const down = wrapped(b - (look.rise * between(0.6, 1.4, c) * seconds) / Math.max(1, box.h))
    const x = box.x + box.w * a + 34 * Math.sin(between(0.3, 0.7, b) * seconds + c * TURN)
    const y = box.y + box.h * down + 22 * Math.sin(between(0.4, 0.8, c) * seconds + a * TURN)
    const twinkle = 0.6 + 0.4 * Math.sin(between(1.2, 2.4, a) * seconds + turn * TURN)
    fade(look.opacity * twinkle * awayFromEnds(down), x, y)
    puffs(context, colour, x, y, look.size * between(0.7, 1.2, c))
  }
}

/** Hides a particle where it leaves its box and comes in at the other end. */
function awayFromEnds(share: number): number {
  return Math.min(1, 12 * share, 12 * (1 - share))
}

function wrapped(value: number): number {
  return value - Math.floor(value)
}
