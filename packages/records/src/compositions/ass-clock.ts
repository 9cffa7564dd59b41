/** A time that is whole but for its rounding stays whole. */
const ROUNDING = 1e-6

/**
 * Seconds as an ASS subtitle file writes them: "0:01:02.50". They are cut, not rounded: a frame whose time is rounded up
 * still has the words of the scene before it.
 */
export function assClock(seconds: number): string {
  const hundredths = Math.max(0, Math.floor(seconds * 100 + ROUNDING))
  const part = (value: number) => String(Math.floor(value)).padStart(2, '0')
  const minutes = hundredths / 6000
  return `${Math.floor(minutes / 60)}:${part(minutes % 60)}:${part((hundredths / 100) % 60)}.${part(hundredths % 100)}`
}
