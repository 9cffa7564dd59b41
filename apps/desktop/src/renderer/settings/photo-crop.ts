import { clamp } from '@vellora/records/core/clamp.ts'

type Size = { readonly width: number; readonly height: number }

/** `x` and `y` are the middle of the square, as shares of the picture's sides. */
export type Placement = { readonly zoom: number; readonly x: number; readonly y: number }

/** The editor's frame and its circle, in screen pixels. */
export const FRAME = { width: 352, height: 280 }
export const CIRCLE = 232
export const ZOOM_MAX = 4
export const FIRST_PLACEMENT: Placement = { zoom: 1, x: 0.5, y: 0.5 }

/** The square under the circle in picture pixels, kept inside the picture, and the placement that gives it. */
export function cropPhoto({ width, height }: Size, { zoom, x, y }: Placement) {
  const side = Math.min(width, height) / zoom
  const left = clamp(x * width - side / 2, 0, width - side)
  const top = clamp(y * height - side / 2, 0, height - side)
  return { left, top, side, placement: { zoom, x: (left + side / 2) / width, y: (top + side / 2) / height } }
}

/** Moves the picture under the circle by so many screen pixels. */
export function movePhoto(photo: Size, { zoom, x, y }: Placement, right: number, down: number): Placement {
  const scale = cropPhoto(photo, { zoom, x, y }).side / CIRCLE
  return cropPhoto(photo, {
    zoom,
    x: x - (right * scale) / photo.width,
    y: y - (down * scale) / photo.height,
  }).placement
}
