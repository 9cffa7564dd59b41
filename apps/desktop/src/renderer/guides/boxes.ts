import { clamp } from '@vellora/records/core/clamp.ts'

// Window coordinates: pixels from the top left.

export type Point = { readonly x: number; readonly y: number }
export type Size = { readonly w: number; readonly h: number }
export type Box = Point & Size

export function boxOf({ left, top, width, height }: DOMRectReadOnly): Box {
  return { x: left, y: top, w: width, h: height }
}

export function centreOf({ x, y, w, h }: Box): Point {
  return { x: x + w / 2, y: y + h / 2 }
}

export function grown({ x, y, w, h }: Box, by: number): Box {
  return { x: x - by, y: y - by, w: w + 2 * by, h: h + 2 * by }
}

export function unionOf(boxes: readonly Box[]): Box | undefined {
  if (boxes.length === 0) return undefined
  const x = Math.min(...boxes.map(box => box.x))
  const y = Math.min(...boxes.map(box => box.y))
  return {
    x,
    y,
    w: Math.max(...boxes.map(box => box.x + box.w)) - x,
    h: Math.max(...boxes.map(box => box.y + box.h)) - y,
  }
}

/** What two boxes share; `undefined` when it is less than a pixel either way. */
export function sharedBox(one: Box, other: Box): Box | undefined {
  const x = Math.max(one.x, other.x)
  const y = Math.max(one.y, other.y)
  const w = Math.min(one.x + one.w, other.x + other.w) - x
  const h = Math.min(one.y + one.h, other.y + other.h) - y
  return w >= 1 && h >= 1 ? { x, y, w, h } : undefined
}

export function overlap(one: Box, other: Box): boolean {
  return sharedBox(one, other) !== undefined
}

/** The nearest point that lies in the box. */
export function clampPoint(box: Box, { x, y }: Point): Point {
  return { x: clamp(x, box.x, box.x + box.w), y: clamp(y, box.y, box.y + box.h) }
}

export function clampBox(room: Box, box: Box): Box {
  return {
    ...box,
    ...clampPoint({ ...room, w: Math.max(0, room.w - box.w), h: Math.max(0, room.h - box.h) }, box),
  }
}

export function distance(one: Point, other: Point): number {
  return Math.hypot(one.x - other.x, one.y - other.y)
}

export function distanceToBox(point: Point, box: Box): number {
  return distance(point, clampPoint(box, point))
}

export function between(from: Point, to: Point, share: number): Point {
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }
}
