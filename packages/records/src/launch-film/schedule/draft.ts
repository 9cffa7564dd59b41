import type { View } from '../film-camera.ts'
import type { FilmShot, LinePlacing } from '../film-data.ts'
import type { ScheduledLine } from '../film-schedule.ts'
import type { ScreenPicture } from '../screens.ts'

// What the passes that make a schedule hand to each other.

export const DEFAULT_INK = '#16131d'

export type FilmTiming = {
  readonly fps: number
  readonly frames: number
  /** In seconds. */
  readonly beat: number
  readonly frameAt: (seconds: number) => number
}

export type PlacedLine = { readonly placing: LinePlacing; readonly line: Omit<ScheduledLine, 'from' | 'to'> }

/** It lands `at` a second, after a move of so many beats. */
export type TimedStop = { readonly at: number; readonly view: View; readonly beats: number }

/** A shot in frames. Its times still move, to make room for the inputs that are typed in it. */
export type TimedShot = Pick<FilmShot, 'id' | 'enter'> & {
  readonly n: number
  readonly picture: ScreenPicture
  from: number
  to: number
  stops: readonly TimedStop[]
}
