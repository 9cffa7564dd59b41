/** Limits a number to a range. The upper bound wins when the bounds are crossed. */
export function clamp(value: number, least: number, most: number): number {
  return Math.min(Math.max(value, least), most)
}
