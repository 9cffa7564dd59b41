import { clamp } from '@vellora/records/core/clamp.ts'

/** Three bytes a pixel, row by row from the top. */
export type RgbPicture = { readonly width: number; readonly height: number; readonly rgb: Uint8Array }

type Box = Readonly<Record<'left' | 'top' | 'width' | 'height', number>>

/** The inputs that make one output position, with their weights in fixed point. */
type Taps = { readonly first: number; readonly weights: Int32Array }

const PRECISION_BITS = 22
const LOBES = 3

/** In integer arithmetic, so that every Computer gets the same bytes. */
export function lanczosResize(picture: RgbPicture, width: number, height: number): RgbPicture {
  const across = width === picture.width ? picture : resampleAcross(picture, width)
  return height === across.height ? across : resampleDown(across, height)
}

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
  const columns = lanczosWeights(picture.width, width)
  let at = 0
  for (let row = 0; row < height; row++) {
    for (const { first, weights } of columns) {
      const start = (row * picture.width + first) * 3
      for (let channel = 0; channel < 3; channel++)
        rgb[at++] = weighed(picture.rgb, start + channel, 3, weights)
    }
  }
  return { width, height, rgb }
}

function resampleDown(picture: RgbPicture, height: number): RgbPicture {
  const stride = picture.width * 3
  const rgb = new Uint8Array(stride * height)
  let at = 0
  for (const { first, weights } of lanczosWeights(picture.height, height)) {
    for (let byte = 0; byte < stride; byte++) {
      rgb[at++] = weighed(picture.rgb, first * stride + byte, stride, weights)
    }
  }
  return { width: picture.width, height, rgb }
}

function weighed(values: Uint8Array, start: number, step: number, weights: Int32Array): number {
  let sum = 1 << (PRECISION_BITS - 1)
  for (let tap = 0; tap < weights.length; tap++)
    sum += (values[start + tap * step] ?? 0) * (weights[tap] ?? 0)
  return clamp(sum >> PRECISION_BITS, 0, 255)
}

function lanczosWeights(inSize: number, outSize: number): readonly Taps[] {
  const scale = inSize / outSize
  const filterScale = Math.max(scale, 1)
  const support = LOBES * filterScale
  return Array.from({ length: outSize }, (_, position) => {
    const centre = (position + 0.5) * scale
    const first = Math.max(0, Math.trunc(centre - support + 0.5))
    const length = Math.min(inSize, Math.trunc(centre + support + 0.5)) - first
    const raw = Array.from({ length }, (_, tap) => lanczos((tap + first - centre + 0.5) * (1 / filterScale)))
    const total = raw.reduce((sum, weight) => sum + weight, 0) || 1
    return { first, weights: Int32Array.from(raw, weight => fixedPoint(weight / total)) }
  })
}

function fixedPoint(weight: number): number {
  return Math.trunc(weight * 2 ** PRECISION_BITS + (weight < 0 ? -0.5 : 0.5))
}

function lanczos(x: number): number {
  return x >= -LOBES && x < LOBES ? sinc(x) * sinc(x / LOBES) : 0
}

function sinc(x: number): number {
  return x === 0 ? 1 : Math.sin(x * Math.PI) / (x * Math.PI)
}
