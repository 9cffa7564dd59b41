import { meanOf } from '../../core/sums.ts'

/** What footage shows at one moment: a small picture of it, and what a picture model says of its view. */
export type FootageMoment = {
  /** 16 x 16 pixels, each red, green and blue. */
  readonly look: readonly number[]
  readonly brightness: number
  /** How much the light varies across the picture. */
  readonly spread: number
  /** Where the picture is light and where dark, however bright it is. */
  readonly shape: readonly number[]
  /** A vector whose product with that of a like view is near 1. */
  readonly sight?: readonly number[]
}

const LOOK_SCALE = 40
const SHAPE_SCALE = 0.8
const SIGHT_SCALE = 0.1
const SIGHT_WEIGHT = 4

export function footageMoment(look: readonly number[], sight?: readonly number[]): FootageMoment {
  const lights = lightsOf(look)
  const light = meanOf(lights)
  const spread = Math.sqrt(meanOf(lights.map(each => (each - light) ** 2)))
  const shape = lights.map(each => (each - light) / (spread || 1))
  return { look, brightness: meanOf(look), spread, shape, ...(sight && { sight }) }
}

export function momentDistance(one: FootageMoment, other: FootageMoment): number {
  const sights =
    one.sight && other.sight ? (SIGHT_WEIGHT * sightDistance(one.sight, other.sight)) / SIGHT_SCALE : 0
  return (
    sights +
    lookDistance(one.look, other.look) / LOOK_SCALE +
    lookDistance(one.shape, other.shape) / SHAPE_SCALE
  )
}

export function lookDistance(one: readonly number[], other: readonly number[]): number {
  const length = Math.min(one.length, other.length)
  let sum = 0
  for (let index = 0; index < length; index += 1) sum += Math.abs((one[index] ?? 0) - (other[index] ?? 0))
  return length === 0 ? 0 : sum / length
}

/** How far apart two views are; 0 when the first is not known. */
export function sightDistance(one: readonly number[] | undefined, other: readonly number[] = []): number {
  if (!one) return 0
  let product = 0
  for (let index = 0; index < one.length; index += 1) product += (one[index] ?? 0) * (other[index] ?? 0)
  return 1 - product
}

function lightsOf(look: readonly number[]): readonly number[] {
  return Array.from({ length: Math.floor(look.length / 3) }, (_, pixel) => {
    const [red = 0, green = 0, blue = 0] = look.slice(pixel * 3, pixel * 3 + 3)
    return 0.299 * red + 0.587 * green + 0.114 * blue
  })
}
