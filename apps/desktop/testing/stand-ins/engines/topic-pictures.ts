/** The pictures that stand in for the 3D icon kit. Those that the prepared talk shows are drawn; the others are balls. */
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas'

const SIDE = 256

const DRAWINGS: Readonly<Record<string, (context: SKRSContext2D) => void>> = {
  warning(context) {
    context.lineJoin = 'round'
    context.lineWidth = 44
    context.strokeStyle = shine(context, '#ffd75a', '#f08a12')
    context.fillStyle = context.strokeStyle
    context.beginPath()
    context.moveTo(128, 48)
    context.lineTo(222, 210)
    context.lineTo(34, 210)
    context.closePath()
    context.stroke()
    context.fill()
    block(context, '#3a2430', 115, 78, 26, 82, 13)
    disc(context, '#3a2430', 128, 190, 15)
  },
  calendar(context) {
    block(context, shine(context, '#ffffff', '#cfd9e6'), 24, 36, 208, 204, 34)
    context.save()
    context.beginPath()
    context.roundRect(24, 36, 208, 204, 34)
    context.clip()
    block(context, shine(context, '#ff7a5c', '#d9331c'), 24, 36, 208, 62, 0)
    context.restore()
    for (const x of [76, 164]) block(context, '#5b6b80', x, 16, 16, 46, 8)
    for (const [at, y] of [120, 158, 196].entries())
      for (const [column, x] of [50, 92, 134, 176].entries())
        block(context, at === 1 && column < 3 ? '#ff6a45' : '#9fb0c4', x, y, 30, 26, 8)
  },
  alarm_clock(context) {
    for (const x of [66, 190]) disc(context, shine(context, '#ffd75a', '#f08a12'), x, 58, 36)
    for (const x of [60, 172]) block(context, '#a32a1a', x, 204, 24, 44, 12)
    disc(context, shine(context, '#ff8364', '#cf2f1a'), 128, 136, 100)
    disc(context, shine(context, '#ffffff', '#d7e0ea'), 128, 136, 74)
    block(context, '#2b3348', 122, 82, 12, 60, 6)
    block(context, '#2b3348', 122, 130, 50, 12, 6)
  },
}

/** A PNG. `index` is the icon's place in the kit, which gives a ball its colour. */
export function topicPicture(icon: string, index: number): Buffer {
  const canvas = createCanvas(SIDE, SIDE)
  const draw = DRAWINGS[icon] ?? (context => drawBall(context, index * 47))
  draw(canvas.getContext('2d'))
  return canvas.toBuffer('image/png')
}

function drawBall(context: SKRSContext2D, hue: number): void {
  disc(context, shine(context, `hsl(${hue % 360}, 95%, 85%)`, `hsl(${hue % 360}, 80%, 45%)`), 128, 128, 112)
}

/** Lit from the upper left. */
function shine(context: SKRSContext2D, light: string, dark: string): CanvasGradient {
  const paint = context.createRadialGradient(96, 84, 8, 128, 128, 150)
  paint.addColorStop(0, light)
  paint.addColorStop(1, dark)
  return paint
}

function disc(context: SKRSContext2D, paint: string | CanvasGradient, x: number, y: number, radius: number) {
  context.fillStyle = paint
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

function block(
  context: SKRSContext2D,
  paint: string | CanvasGradient,
  ...[x, y, width, height, radius]: [number, number, number, number, number]
) {
  context.fillStyle = paint
  context.beginPath()
  context.roundRect(x, y, width, height, radius)
  context.fill()
}
