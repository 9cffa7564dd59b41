/** Every video is watched at this size, whatever its own. */
export const WATCH_FRAME = { width: 108, height: 192 } as const
export const WATCH_FPS = 2

export type WatchFrame = {
  readonly second: number
  /** One level from 0 to 255 for each pixel, row by row. */
  readonly grey: ArrayLike<number>
}
