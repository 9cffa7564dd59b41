type Colour = 0 | 1 | 2

/** Of red, green and blue in ImageNet, on which picture models are trained. */
export const MEAN = [0.485, 0.456, 0.406] as const
const SPREAD = [0.229, 0.224, 0.225] as const

/** Turns pixels of three bytes into the layout that models take: one plane of numbers for each colour. */
export function colourPlanes(
  bytes: Uint8Array,
  level: (byte: number, colour: Colour) => number,
): Float32Array {
  const pixels = bytes.length / 3
  const planes = new Float32Array(bytes.length)
  for (const colour of [0, 1, 2] as const) {
    for (let pixel = 0; pixel < pixels; pixel++) {
      planes[colour * pixels + pixel] = level(bytes[pixel * 3 + colour] ?? 0, colour)
    }
  }
  return planes
}

export function imageNetLevel(byte: number, colour: Colour): number {
  return (byte / 255 - MEAN[colour]) / SPREAD[colour]
}
