const PARTS = 1_000_000

/** An amount to the nearest millionth, so that sums and prices compare as they are written. */
export function rounded(amount: number): number {
  return Math.round(amount * PARTS) / PARTS
}

/** An amount to the nearest hundredth, as it is charged and shown. */
export function toHundredths(amount: number): number {
  return Math.round(rounded(amount * 100)) / 100
}
