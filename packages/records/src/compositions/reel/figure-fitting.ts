import { clamp } from '../../core/clamp.ts'
import { ownValue } from '../../core/own-value.ts'
import { roundHalfEven, roundTo4 } from '../../core/rounding.ts'
import type { FigureWalk, LayoutFigure } from './reel-layout.ts'
import type { FigureRules } from './storybook-render.ts'

/** Where a figure stands that has no height in the frame of its own. */
export const DEFAULT_Y = 0.84

type Placed = LayoutFigure & { readonly y: number }
/** Where a walk ends. */
type WalkEnd = Required<FigureWalk>

/** A walk into the picture this near to straight up is made long enough to read. */
const STRAIGHT_UP_WITHIN = 0.12
const HIGHEST_WALK_END = 0.35
const TALLEST_WALK_END = 0.55

/** The horizon lies this many heights of a figure above its feet. */
const HORIZON_HEIGHTS = 2.5
const SMALLEST_FACTOR = 0.3
const LARGEST_FACTOR = 1.8

const WIDE_POSE = /sit|lie|fallen|slump|kneel/
const WIDTHS = { wide: 0.45, upright: 0.25 } as const
const FRAME_EDGE = 0.02
const WIDEST_MARGIN = 0.45

const WALKS_FROM = 0.15
const FACES_FROM = 0.05
/** How much more of a walk up the frame is a walk into the picture. */
const DEPTH = 1.8
const SIDE_UP_TO_DEGREES = 30

/** Fits figures to the painting: they sit on the ground, walk in perspective, stay in the frame and face their way. */
export function fitToFrame(figures: readonly LayoutFigure[], rules: FigureRules): readonly LayoutFigure[] {
  return figures.map(figure => fitFigure(figure, rules))
}

function fitFigure(figure: LayoutFigure, rules: FigureRules): LayoutFigure {
  const placed: Placed = { ...seated(figure, rules), y: figure.y ?? DEFAULT_Y }
  const end = figure.walk_to ? walkEnd(placed, figure.walk_to, rules) : undefined
  const clamped: Placed = { ...placed, x: clampToFrame(placed, placed.x, placed.height) }
  const clampedEnd = end && { ...end, x: clampToFrame(placed, end.x, end.height) }
  const { view, facing } = viewOf(clamped, clampedEnd, rules)
  const { light, occ } = figure.fitted ?? {}
  return {
    ...clamped,
    ...(clampedEnd && { walk_to: clampedEnd }),
    facing,
    fitted: { ...(light !== undefined && { light }), ...(occ !== undefined && { occ }), view },
  }
}

/** A sitting figure that has nothing to sit on sits on the ground. */
function seated(figure: LayoutFigure, { groundSit }: FigureRules): LayoutFigure {
  if (figure.seat || figure.on_steps) return figure
  const onGround = (pose: string) => ownValue(groundSit, pose) ?? pose
  return { ...figure, pose: onGround(figure.pose), to: onGround(figure.to) }
}

function walkEnd(figure: Placed, walk: FigureWalk, { awayMin, figMin }: FigureRules): WalkEnd {
  const y = walk.y ?? figure.y
  const isShort =
    y < figure.y &&
    figure.y - y < awayMin &&
    Math.abs(walk.x - figure.x) < STRAIGHT_UP_WITHIN &&
    !figure.on_steps
  // A figure that starts above the highest end goes no farther than the layout says, and never back.
  const end = isShort ? roundTo4(Math.min(y, Math.max(HIGHEST_WALK_END, figure.y - awayMin))) : y
  const height = figure.height * farther(figure, end)
  return { x: walk.x, y: end, height: roundTo4(clamp(height, figMin, TALLEST_WALK_END)) }
}

/** How much smaller or larger a figure is when its feet are elsewhere in the frame. */
function farther({ y, height }: Placed, endY: number): number {
  const horizon = y - HORIZON_HEIGHTS * height
  const factor = Math.max(SMALLEST_FACTOR, (endY - horizon) / Math.max(0.001, y - horizon))
  return endY < y ? Math.min(factor, 1) : clamp(factor, 1, LARGEST_FACTOR)
}

function clampToFrame({ pose }: LayoutFigure, x: number, height: number): number {
  const width = WIDE_POSE.test(pose) ? WIDTHS.wide : WIDTHS.upright
  const margin = Math.min(WIDEST_MARGIN, (width * height * 16) / 9 + FRAME_EDGE)
  return roundTo4(clamp(x, margin, 1 - margin))
}

/** The angle at which a figure is seen, and the side that it faces: along its walk, else as the layout turns it. */
function viewOf(
  figure: Placed,
  end: WalkEnd | undefined,
  { turns }: FigureRules,
): { readonly view: number; readonly facing: number } {
  const across = ((end?.x ?? figure.x) - figure.x) * 9
  const down = ((end?.y ?? figure.y) - figure.y) * 16
  if (Math.abs(across) + Math.abs(down) <= WALKS_FROM) {
    return { view: ownValue(turns, figure.turn ?? '') ?? 0, facing: figure.facing }
  }
  const degrees = (Math.atan2(-down * DEPTH, Math.abs(across)) * 180) / Math.PI
  const view = Math.abs(degrees) > SIDE_UP_TO_DEGREES ? roundHalfEven(360 - degrees) % 360 : 0
  return { view, facing: Math.abs(across) > FACES_FROM ? Math.sign(across) : figure.facing }
}
