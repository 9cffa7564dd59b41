import { roundHalfEven } from '../core/rounding.ts'

/** Seconds as an ASS subtitle file writes them: "0:01:02.50". */
export function assClock(seconds: number): string {
  const hundredths = Math.max(0, roundHalfEven(seconds * 100))
  const part = (value: number) => String(Math.floor(value)).padStart(2, '0')
  const minutes = hundredths / 6000
  return `${Math.floor(minutes / 60)}:${part(minutes % 60)}:${part((hundredths / 100) % 60)}.${part(hundredths % 100)}`
}
