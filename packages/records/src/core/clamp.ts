/** A number, or the end of its range that it lies beyond. The upper end counts where the two have crossed. */
export function clamp(value: number, least: number, most: number): number {
  return Math.min(Math.max(value, least), most)
}
