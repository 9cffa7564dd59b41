import type { FigureProps, ShotProps } from '@vellora/records/compositions/reel/reel-props.ts'
import { isNumber, isText } from '@vellora/records/core/parsed.ts'
import type { Context2D, FilmSize } from '../composition.ts'
import { between, shareDone } from '../composition-easing.ts'
import { ACCENTS } from './reel-accents.ts'
import { about, CREAM, INK, inkedLine, inkedOval, inkedShape, plainOval } from './reel-ink.ts'
import { blended, type Pose, poseNamed, STRIDE_DEGREES, walking } from './reel-poses.ts'
import {
  BODY_WIDTH,
  type Bones,
  LIMB_WIDTH,
  legLength,
  type Point,
  radians,
  type Skeleton,
  skeletonOf,
} from './reel-skeleton.ts'

type Place = Pick<FigureProps, 'x' | 'y' | 'height'>

const POSE_CHANGE_FRAMES = 10
/** A walk is an amble; one too long for its shot at this pace is walked faster. */
const STEPS_A_SECOND = 1.9
const BLINK = { everySeconds: 3.4, seconds: 0.13 }
const PLAIN_ACCENT = '#4a6b8a'
const HELD_THING = '#c9a063'

/** Paints a shot's figures so many frames into it, the farthest first. */
export function paintFigures(
  context: Context2D,
  { figures, frames }: Pick<ShotProps, 'figures' | 'frames'>,
  size: Omit<FilmSize, 'frames'>,
  into: number,
): void {
  const shown = figures.map((figure, index) => ({
    figure,
    index,
    ...motionOf(figure, { ...size, frames }, into),
  }))
  for (const { figure, index, place, pose } of shown.sort((one, other) => one.place.y - other.place.y)) {
    const pixels = place.height * size.height
    context.save()
    context.translate(place.x * size.width, place.y * size.height)
    context.scale(figure.facing < 0 ? -pixels : pixels, pixels)
    // No two figures breathe or blink together.
    paintDoll(context, figure, pose, into / size.fps + 1 + 1.3 * index)
    context.restore()
  }
}

function motionOf(figure: FigureProps, shot: FilmSize, into: number): { place: Place; pose: Pose } {
  const { walk } = figure
  const changed = shareDone(into - figure.at * shot.frames, POSE_CHANGE_FRAMES)
  const posed = blended(poseNamed(figure.pose), poseNamed(figure.to), changed)
  if (!walk) return { place: figure, pose: posed }

  const distance = Math.hypot((walk.x - figure.x) * shot.width, (walk.y - figure.y) * shot.height)
  const pixels = ((figure.height + walk.height) / 2) * shot.height
  const steps = distance / (2 * legLength(figure.child) * Math.sin(radians(STRIDE_DEGREES)) * pixels)
  const walkFrames = Math.max(1, Math.min(shot.frames, (steps / STEPS_A_SECOND) * shot.fps))
  const share = shareDone(into, walkFrames)
  const at = (key: keyof Place) => between(figure[key], walk[key], share)
  const arrived = poseNamed(figure.to === 'walk' ? 'stand' : figure.to)
  return {
    place: { x: at('x'), y: at('y'), height: at('height') },
    pose: blended(walking(posed, steps * share), arrived, shareDone(into - walkFrames, POSE_CHANGE_FRAMES)),
  }
}

function paintDoll(
  context: Context2D,
  { accents, child, view }: FigureProps,
  pose: Pose,
  seconds: number,
): void {
  const turned = radians(isNumber(view) ? view : 0)
  const breath = Math.sin(1.7 * seconds)
  const breathing = { ...pose, lean: pose.lean + 0.8 * breath, nod: pose.nod - 1.2 * breath }
  const skeleton = skeletonOf(breathing, child, Math.sin(turned) ** 2)
  const colourOf = ({ color }: (typeof accents)[number]) => (isText(color) ? color : PLAIN_ACCENT)
  const top = accents.filter(({ kind }) => kind === 'top').map(colourOf)[0] ?? CREAM
  const paintAccents = (layer: 'body' | 'top') => {
    for (const worn of accents) {
      const accent = ACCENTS.get(worn.kind)
      if (accent?.layer === layer) accent.paint(context, skeleton, colourOf(worn), Math.sin(2.3 * seconds))
    }
  }

  context.lineCap = 'round'
  context.lineJoin = 'round'
  if (pose.seated < 0.5)
    for (const reach of [0.27, 0.22, 0.17]) plainOval(context, [0, 0], reach, reach / 6, 'rgba(30,24,30,0.1)')
  paintArm(context, skeleton.farArm, top)
  paintLeg(context, skeleton.farLeg)
  paintLeg(context, skeleton.nearLeg)
  paintBody(context, skeleton, top)
  paintAccents('body')
  if (pose.holds > 0.02) paintHeld(context, skeleton.nearArm[2], pose.holds)
  paintArm(context, skeleton.nearArm, top)
  paintHead(context, skeleton, turned, seconds % BLINK.everySeconds < BLINK.seconds)
  paintAccents('top')
}

function paintArm(context: Context2D, bones: Bones, sleeve: string): void {
  inkedLine(context, bones, LIMB_WIDTH * 0.85, sleeve)
  plainOval(context, bones[2], LIMB_WIDTH * 0.43, LIMB_WIDTH * 0.43, CREAM)
}

function paintLeg(context: Context2D, bones: Bones): void {
  const [, [kneeX, kneeY], [x, y]] = bones
  const toe: Point = [x + (y - kneeY) * 0.22, y - (x - kneeX) * 0.22]
  inkedLine(context, [...bones, toe], LIMB_WIDTH, CREAM)
}

function paintBody(context: Context2D, { hip, neck }: Skeleton, colour: string): void {
  const at = (share: number): Point => [between(hip[0], neck[0], share), between(hip[1], neck[1], share)]
  inkedLine(context, [at(0.1), at(0.76)], BODY_WIDTH, colour)
}

function paintHeld(context: Context2D, [x, y]: Point, size: number): void {
  const [left, right, top] = [x - size * 0.3, x + size * 0.8, y - size]
  inkedShape(
    context,
    [
      [left, top],
      [right, top],
      [right, y],
      [left, y],
    ],
    HELD_THING,
  )
}

/** The eyes lie on the ball of the head and turn with it, out of sight when it faces away. */
function paintHead(
  context: Context2D,
  { head, tilt, headRadius: radius }: Skeleton,
  turned: number,
  isBlinking: boolean,
): void {
  inkedOval(context, head, radius, radius, CREAM)
  about(context, head, tilt, () => {
    // Even a profile is turned a little to the viewer, so that it shows both eyes.
    const facing = turned + 0.9 * Math.cos(turned) ** 4
    for (const eye of [facing - 0.4, facing + 0.4]) {
      if (Math.sin(eye) < 0.25) continue
      plainOval(
        context,
        [Math.cos(eye) * radius * 0.82, -0.05 * radius],
        0.013,
        isBlinking ? 0.004 : 0.017,
        INK,
      )
    }
  })
}
