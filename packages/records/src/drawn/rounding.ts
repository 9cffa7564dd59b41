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
