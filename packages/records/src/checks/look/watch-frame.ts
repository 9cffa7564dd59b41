/** Every video is watched at this size, whatever its own. */
export const WATCH_FRAME = { width: 108, height: 192 } as const
export const WATCH_FPS = 2

export type WatchFrame = {
  readonly second: number
  /** One level from 0 to 255 for each pixel, row by row. */
  readonly grey: ArrayLike<number>
}

export const WATCH_NUMBERS = {
  /** A line is a seam in a frame when more than this share of its pixels change across it... */
  seam: 0.5,
  /** ...by more than this many grey levels. */
  seamChange: 10,
  /** The share of frames in which a steady seam shows. */
  seamSteady: 0.8,
  /** A band is all there is to see when the detail outside it is below this share of the detail inside. */
  fillOutside: 0.4,
  /** A pixel is plain below this edge value, and a frame from this share of plain pixels. */
  plainEdge: 4,
  plainShare: 0.85,
  plainSeconds: 2,
  /** Frames further apart than `cut` are of two shots; frames closer than `same` show the same shot. */
  cut: 18,
  same: 7,
  /** The shares of repeated frames that must be fixed, and that are worth knowing. */
  repeatMust: 0.25,
  repeatWorth: 0.1,
} as const
