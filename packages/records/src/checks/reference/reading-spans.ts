/** A part of a video, in seconds. */
export type ReadingSpan = { readonly from: number; readonly to: number }

/** The shots between the cuts of a video. */
export function shotsBetween(cuts: readonly number[], seconds: number): readonly ReadingSpan[] {
  return [0, ...cuts].map((from, shot) => ({ from, to: cuts[shot] ?? seconds }))
}

export function spanLength({ from, to }: ReadingSpan): number {
  return to - from
}
