const PARTS = 1_000_000

/** Rounds to the nearest whole number, and a half to the even one. */
export function roundHalfEven(value: number): number {
  const below = Math.floor(value)
  const rest = value - below
  if (rest === 0.5) return below % 2 === 0 ? below : below + 1
  return rest < 0.5 ? below : below + 1
}

/** Rounds to hundredths, and a half up. */
export function roundTo2(value: number): number {
  return Math.round(value * 100) / 100
}

/** Seconds, to the nearest millisecond. */
export function milliseconds(seconds: number): number {
  return Math.round(seconds * 1000) / 1000
}

/** Rounds to four places by the exact value, and a half to the even one. */
export function roundTo4(value: number): number {
  // In binary, only multiples of 1/32 can lie exactly halfway between two results.
  return Number.isInteger(value * 32) ? roundHalfEven(value * 10_000) / 10_000 : Number(value.toFixed(4))
}

/** A number to so many decimals, without trailing zeros. */
export function toDecimals(value: number, decimals: number): number {
  return Number(value.toFixed(decimals))
}

/** An amount to the nearest millionth, so that sums and prices compare as they are written. */
export function rounded(amount: number): number {
  return Math.round(amount * PARTS) / PARTS
}

/** An amount to the nearest hundredth, as it is charged and shown. */
export function toHundredths(amount: number): number {
  return Math.round(rounded(amount * 100)) / 100
}
