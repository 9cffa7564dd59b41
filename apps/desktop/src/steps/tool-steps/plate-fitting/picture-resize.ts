/*
 * Resizes and crops pictures held as packed RGB bytes. Resizing runs in two passes, first across
 * and then down, and each pass takes its source positions and weights from `resampleTaps` with the
 * Lanczos kernel defined here. The input is never written to, but it can be returned as it is when
 * nothing has to change.
 */
import { clamp } from '@vellora/records/core/clamp.ts'
import { resampleTaps, weighed } from '@vellora/records/drawing/resample.ts'

/** Three bytes a pixel, row by row from the top. */
export type RgbPicture = { readonly width: number; readonly height: number; readonly rgb: Uint8Array }

type Box = Readonly<Record<'left' | 'top' | 'width' | 'height', number>>

const LOBES = 3
const LANCZOS = { support: LOBES, weight: lanczos }

export function lanczosResize(picture: RgbPicture, width: number, height: number): RgbPicture {
  const across = width === picture.width ? picture : resampleAcross(picture, width)
  return height === across.height ? across : resampleDown(across, height)
}

/**
 * The box must lie inside the picture: one that ran past the right edge would pick up bytes of the
 * next row. A box of the full size can only start at the top left corner, so the picture itself is
 * returned.
 */
export function cropBox(picture: RgbPicture, { left, top, width, height }: Box): RgbPicture {
  if (width === picture.width && height === picture.height) return picture
  const rgb = new Uint8Array(width * height * 3)
  for (let row = 0; row < height; row++) {
    const start = ((top + row) * picture.width + left) * 3
    rgb.set(picture.rgb.subarray(start, start + width * 3), row * width * 3)
  }
  return { width, height, rgb }
}

export function cropColumns(picture: RgbPicture, left: number, width: number): RgbPicture {
  return cropBox(picture, { left, top: 0, width, height: picture.height })
}

function resampleAcross(picture: RgbPicture, width: number): RgbPicture {
  const { height } = picture
  const rgb = new Uint8Array(width * height * 3)
  const columns = resampleTaps(picture.width, width, LANCZOS)
  let at = 0
  for (let row = 0; row < height; row++) {
    for (const { first, weights } of columns) {
      const start = (row * picture.width + first) * 3
      // The taps step 3 bytes at a time, which keeps each channel apart from the other two.
      for (let channel = 0; channel < 3; channel++)
        rgb[at++] = clamp(weighed(picture.rgb, start + channel, 3, weights), 0, 255)
    }
  }
  return { width, height, rgb }
}

function resampleDown(picture: RgbPicture, height: number): RgbPicture {
  const stride = picture.width * 3
  const rgb = new Uint8Array(stride * height)
  let at = 0
  for (const { first, weights } of resampleTaps(picture.height, height, LANCZOS)) {
    for (let byte = 0; byte < stride; byte++) {
      // Neighbours in a column lie one whole row apart, hence `stride` as the step. Some Lanczos
      // weights are negative, so a sum can leave 0 to 255, and without the clamp it would wrap
      // round in the byte array.
      rgb[at++] = clamp(weighed(picture.rgb, first * stride + byte, stride, weights), 0, 255)
    }
  }
  return { width: picture.width, height, rgb }
}

function lanczos(x: number): number {
  return x >= -LOBES && x < LOBES ? sinc(x) * sinc(x / LOBES) : 0
}

function sinc(x: number): number {
  // The limit at 0, where the division would give NaN.
  return x === 0 ? 1 : Math.sin(x * Math.PI) / (x * Math.PI)
}
