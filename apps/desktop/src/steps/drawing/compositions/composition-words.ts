import { BOX_PAD_EM, type TextLook } from '@vellora/records/text-style/text-look.ts'
import { lookCss } from '@vellora/records/text-style/text-look-css.ts'
import type { Context2D } from './composition.ts'

/** A text with its middle at x and its baseline at y, in the context's font. */
export type PlacedText = {
  readonly text: string
  readonly x: number
  readonly y: number
  readonly size: number
}

/** How letters are set off from what is behind them. Lengths are in em. */
export type Lettering = {
  readonly ink: string
  readonly shadows: readonly { readonly drop: number; readonly blur: number; readonly colour: string }[]
  readonly outline?: { readonly width: number; readonly colour: string }
  readonly box?: string
}

const SHADOW = /0 ([\d.]+)em ([\d.]+)em (rgba\([^)]*\))/g
const STROKE = /^([\d.]+)em (.+)$/
const BOX_RADIUS_EM = 0.12

/** The looks are defined as CSS, which the general Drawing uses as it is. */
export function letteringOf(look: TextLook, ink: string): Lettering {
  const { letters, box } = lookCss(look, ink)
  const shadows = Array.from(
    (letters['text-shadow'] ?? '').matchAll(SHADOW),
    ([, drop, blur, colour = '']) => ({
      drop: Number(drop),
      blur: Number(blur),
      colour,
    }),
  )
  const [, width, colour] = STROKE.exec(letters['-webkit-text-stroke'] ?? '') ?? []
  return { ink, shadows, box, ...(colour && { outline: { width: Number(width), colour } }) }
}

export function paintText(context: Context2D, { text, x, y, size }: PlacedText, lettering: Lettering): void {
  const { ink, shadows, outline } = lettering
  context.save()
  context.textAlign = 'center'
  context.fillStyle = ink
  if (outline) {
    context.lineJoin = 'round'
    context.lineWidth = outline.width * size
    context.strokeStyle = outline.colour
    context.strokeText(text, x, y)
  }
  for (const { drop, blur, colour } of shadows) {
    context.shadowColor = colour
    context.shadowOffsetY = drop * size
    context.shadowBlur = blur * size
    context.fillText(text, x, y)
  }
  if (shadows.length === 0) context.fillText(text, x, y)
  context.restore()
}

/** One shape behind all rows, so that no seam shows where two meet. A row's x and y are its middle. */
export function paintBoxes(
  context: Context2D,
  rows: readonly {
    readonly x: number
    readonly y: number
    readonly width: number
    readonly height: number
  }[],
  size: number,
  colour: string,
): void {
  const pad = BOX_PAD_EM * size
  context.beginPath()
  for (const { x, y, width, height } of rows) {
    context.roundRect(x - width / 2 - pad, y - height / 2, width + 2 * pad, height, BOX_RADIUS_EM * size)
  }
  context.fillStyle = colour
  context.fill()
}

/** Upright text snaps to whole pixels, so that a slow move trembles. A turn too small to see ends that. */
export function unsnapText(context: Context2D): void {
  context.rotate(0.001)
}
