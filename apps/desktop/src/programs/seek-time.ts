/** A time that is whole but for its rounding stays whole. */
const ROUNDING = 1e-6

/** Seconds for FFmpeg's "-ss". They are cut, not rounded: from a time that was rounded up, the next frame comes first. */
export function seekTime(seconds: number): string {
  return (Math.floor(seconds * 1000 + ROUNDING) / 1000).toFixed(3)
}
