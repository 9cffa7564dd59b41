import { seededRandom } from '@vellora/records/core/post-random.ts'
import { type Box, between, clampPoint, distance, distanceToBox, type Point } from './boxes.ts'

const MOST_CORNER_RADIUS = 26
const WOBBLE = 9
const ARROW_GAP = 7
const HEAD_LENGTH = 15
const HEAD_ANGLES = [0.5, -0.45]
const TENTHS = Array.from({ length: 11 }, (_, tenth) => tenth / 10)

/** A target's centre, and its half sizes across and down. */
export type Shape = { readonly cx: number; readonly cy: number; readonly a: number; readonly b: number }
export type Loop = { readonly shape: Shape; readonly points: readonly Point[] }
export type Arrow = { readonly shaft: string; readonly head: string }

export function shapeOf({ x, y, w, h }: Box): Shape {
  return { cx: x + w / 2, cy: y + h / 2, a: w / 2, b: h / 2 }
}

/** A little more than once round the shape, wobbling and drifting outwards as a hand does. */
export function roughLoop(shape: Shape, seed: number): Point[] {
  const random = seededRandom(seed)
  const { perimeter, at } = roundedOutline(shape)
  const [phase1, phase2] = [random() * 6.28, random() * 6.28]
  const start = (0.55 + 0.08 * random()) * perimeter
  const length = perimeter * (1.06 + 0.05 * random())
  const segments = Math.max(56, Math.ceil(length / 14))
  return Array.from({ length: segments + 1 }, (_, place) => {
    const position = start + (length * place) / segments
    const angle = (2 * Math.PI * position) / perimeter
    const push =
      WOBBLE *
      (0.15 * Math.sin(2 * angle + phase1) + 0.1 * Math.sin(3 * angle + phase2) + (0.35 * place) / segments)
    const { point, outward } = at(position % perimeter)
    const { x, y } = moved(point, outward, push)
    return { x: x + (random() - 0.5) * 0.8, y: y + (random() - 0.5) * 0.8 }
  })
}

export function arrowEndOnLoop(
  { shape, points }: Loop,
  from: Point,
  centre: Point = { x: shape.cx, y: shape.cy },
): Point {
  const crossings = points
    .slice(1)
    .flatMap((point, place) => crossingShare(centre, from, points[place] ?? point, point) ?? [])
  if (crossings.length > 0)
    return moved(between(centre, from, Math.max(...crossings)), direction(centre, from), ARROW_GAP)
  const reach = Math.max(Math.abs(from.x - centre.x) / shape.a, Math.abs(from.y - centre.y) / shape.b)
  return reach === 0 ? centre : between(centre, from, 1 / reach)
}

export function handArrow(from: Point, wanted: Point, seed: number, room?: Box, awayFrom?: Point): Arrow {
  const intoRoom = (point: Point) => (room ? clampPoint(room, point) : point)
  const to = intoRoom(wanted)
  const bend = bendOf(from, to, seed, awayFrom)
  const controlFor = (by: number) => moved(between(from, to, 0.5), direction(from, to) + Math.PI / 2, by)
  const staysInRoom = (control: Point) =>
    !room ||
    TENTHS.every(
      share =>
        distanceToBox(between(between(from, control, share), between(control, to, share), share), room) <
        1e-6,
    )
  const control = [bend, -bend, bend / 2, -bend / 2].map(controlFor).find(staysInRoom) ?? controlFor(3)
  const strokes = HEAD_ANGLES.map(angle =>
    pathThrough([to, intoRoom(moved(to, direction(to, control) + angle, HEAD_LENGTH))]),
  )
  return { shaft: `M${written(from)} Q${written(control)} ${written(to)}`, head: strokes.join(' ') }
}

export function pathThrough(points: readonly Point[]): string {
  return `M${points.map(written).join(' L')}`
}

/** Positive to the right of the way the arrow goes. */
function bendOf(from: Point, to: Point, seed: number, awayFrom: Point | undefined): number {
  const length = distance(from, to)
  const bend = Math.min(40, 0.14 * length)
  if (!awayFrom) return seededRandom(seed)() < 0.5 ? -bend : bend
  const turn = direction(awayFrom, to) - direction(awayFrom, from)
  const seenUnder = Math.min(Math.acos(Math.cos(turn)), Math.atan(0.28))
  const side = Math.sin(direction(from, awayFrom) - direction(from, to)) > 0 ? -1 : 1
  return side * Math.min(bend, (length / 2) * Math.tan(seenUnder))
}

/** A rectangle with rounded corners, walked from the middle of its right side downwards. */
function roundedOutline({ cx, cy, a, b }: Shape) {
  const radius = Math.min(a, b, MOST_CORNER_RADIUS)
  const [across, down] = [a - radius, b - radius]
  const arc = (Math.PI * radius) / 2
  const quarter = across + down + arc

  function at(position: number) {
    const turn = Math.floor(position / quarter)
    const along = position - turn * quarter
    // Each quarter is half a side, a corner and half of the next side; in its own axes they are all alike.
    const [out, side] = turn % 2 === 0 ? [across, down] : [down, across]
    const angle = Math.min(Math.max(along - side, 0), arc) / radius
    const u = out - Math.max(along - side - arc, 0) + radius * Math.cos(angle)
    const v = Math.min(along, side) + radius * Math.sin(angle)
    const facing = (turn * Math.PI) / 2
    return {
      point: moved(moved({ x: cx, y: cy }, facing, u), facing + Math.PI / 2, v),
      outward: facing + angle,
    }
  }

  return { perimeter: 4 * quarter, at }
}

/** How far along the line from `start` to `end` a segment crosses it, strictly between the two. */
function crossingShare(start: Point, end: Point, one: Point, other: Point): number | undefined {
  const cross = (p: Point, q: Point, r: Point, s: Point) =>
    (q.x - p.x) * (s.y - r.y) - (q.y - p.y) * (s.x - r.x)
  const slant = cross(start, end, one, other)
  const onLine = cross(start, one, one, other) / slant
  const onSegment = cross(start, one, start, end) / slant
  return onLine > 0 && onLine < 1 && onSegment >= 0 && onSegment <= 1 ? onLine : undefined
}

function direction(from: Point, to: Point): number {
  return Math.atan2(to.y - from.y, to.x - from.x)
}

function moved({ x, y }: Point, angle: number, by: number): Point {
  return { x: x + Math.cos(angle) * by, y: y + Math.sin(angle) * by }
}

function written({ x, y }: Point): string {
  return `${x.toFixed(1)} ${y.toFixed(1)}`
}
