import type { SCENE_ICONS } from '@vellora/records/compositions/motion-promo/motion-promo-plan.ts'
import type { Context2D } from './composition.ts'

type IconName = (typeof SCENE_ICONS)[number]

/** Each adds a filled shape to the path, in a square from -1 to 1. Holes run the other way round. */
const ICONS: Readonly<Record<IconName, (context: Context2D) => void>> = {
  bolt: context => polygon(context, [0.25, -1, 0.12, -0.22, 0.75, -0.22, -0.25, 1, -0.12, 0.22, -0.75, 0.22]),
  check: context => polygon(context, [-1, 0.08, -0.7, -0.22, -0.3, 0.18, 0.7, -0.82, 1, -0.52, -0.3, 0.78]),
  star: context => polygon(context, starPoints(5, 0.48, 0.08)),
  spark(context) {
    context.moveTo(0, -1)
    for (const [x, y, pullX, pullY] of [
      [1, 0, 1, -1],
      [0, 1, 1, 1],
      [-1, 0, -1, 1],
      [0, -1, -1, -1],
    ] as const) {
      context.quadraticCurveTo(0.14 * pullX, 0.14 * pullY, x, y)
    }
  },
  shield(context) {
    polygon(context, [-0.82, 0, -0.82, -0.7, 0, -1, 0.82, -0.7, 0.82, 0])
    context.quadraticCurveTo(0.78, 0.72, 0, 1)
    context.quadraticCurveTo(-0.78, 0.72, -0.82, 0)
  },
  heart(context) {
    context.moveTo(0, 0.9)
    context.bezierCurveTo(-1.7, -0.2, -0.65, -1.35, 0, -0.48)
    context.bezierCurveTo(0.65, -1.35, 1.7, -0.2, 0, 0.9)
  },
  clock(context) {
    context.arc(0, 0, 0.96, 0, 2 * Math.PI)
    polygon(context, [-0.13, -0.62, -0.13, 0.15, 0.52, 0.15, 0.52, -0.11, 0.13, -0.11, 0.13, -0.62])
  },
  chart(context) {
    for (const [x, top] of [
      [-0.92, 0.15],
      [-0.25, -0.35],
      [0.42, -0.9],
    ] as const)
      context.roundRect(x, top, 0.5, 0.9 - top, 0.1)
  },
}

/** Paints an icon of `size` pixels about the origin, in the fill style. */
export function paintIcon(context: Context2D, name: IconName, size: number): void {
  context.save()
  context.scale(size / 2, size / 2)
  context.beginPath()
  ICONS[name](context)
  context.fill()
  context.restore()
}

function polygon(context: Context2D, points: readonly number[]): void {
  for (let at = 0; at < points.length; at += 2)
    context[at === 0 ? 'moveTo' : 'lineTo'](points[at] ?? 0, points[at + 1] ?? 0)
}

function starPoints(tips: number, inner: number, down: number): readonly number[] {
  return Array.from({ length: 2 * tips }, (_, corner) => {
    const [reach, angle] = [corner % 2 === 0 ? 1.05 : inner, (corner * Math.PI) / tips]
    return [reach * Math.sin(angle), down - reach * Math.cos(angle)]
  }).flat()
}
