import type { Context2D } from '../composition.ts'
import type { Point } from './reel-skeleton.ts'

export const INK = '#2b2426'
export const CREAM = '#f6ecd6'

/** As a share of the figure's height. */
const OUTLINE = 0.016

/** A thick round line through the points, with an ink outline. */
export function inkedLine(context: Context2D, points: readonly Point[], width: number, colour: string): void {
  trace(context, points)
  for (const [lineWidth, strokeStyle] of [
    [width + 2 * OUTLINE, INK],
    [width, colour],
  ] as const) {
    context.lineWidth = lineWidth
    context.strokeStyle = strokeStyle
    context.stroke()
  }
}

export function inkedShape(context: Context2D, corners: readonly Point[], colour: string): void {
  trace(context, corners)
  context.closePath()
  fillInked(context, colour)
}

/** `from` is the angle at which it starts: half a turn gives a dome. */
export function inkedOval(
  context: Context2D,
  [x, y]: Point,
  across: number,
  down: number,
  colour: string,
  from = 0,
): void {
  context.beginPath()
  context.ellipse(x, y, across, down, 0, from, 2 * Math.PI)
  context.closePath()
  fillInked(context, colour)
}

export function plainOval(
  context: Context2D,
  [x, y]: Point,
  across: number,
  down: number,
  colour: string,
): void {
  context.beginPath()
  context.ellipse(x, y, across, down, 0, 0, 2 * Math.PI)
  context.fillStyle = colour
  context.fill()
}

/** Paints about a point that is turned by so many radians. */
export function about(context: Context2D, [x, y]: Point, angle: number, paint: () => void): void {
  context.save()
  context.translate(x, y)
  context.rotate(angle)
  paint()
  context.restore()
}

function trace(context: Context2D, points: readonly Point[]): void {
  context.beginPath()
  for (const [x, y] of points) context.lineTo(x, y)
}

function fillInked(context: Context2D, colour: string): void {
  context.lineWidth = 2 * OUTLINE
  context.strokeStyle = INK
  context.stroke()
  context.fillStyle = colour
  context.fill()
}
