import type { WordsPlace } from '../compositions/pictures/picture-settings.ts'
import type { Direction } from '../text-style/reading-direction.ts'
import { LAUNCH_FILM_SELF_CHECK } from './self-check/self-check.ts'

/** How the film's runtime draws what the page does not draw itself. */
export const LAUNCH_FILM_RUNTIME = {
  version: '6',
  /** From a heading's last letter. */
  headingHoldSeconds: 1,
  leaveFrames: 12,
  /** How long an empty input is on the screen before its first letter. */
  placeholderLeadSeconds: 1,
  /** A move of the camera. */
  move: { minBeats: 1.5, maxBeats: LAUNCH_FILM_SELF_CHECK.camera.glideBeats, defaultBeats: 1.9 },
  wipeFrames: 12,
  blinkFrames: 15,
  /** How long before its first letter an input's placeholder is covered. */
  coverLeadFrames: 2,
  /** The largest letters of an input, as a share of its box's height. */
  inputSizeOfBox: 0.8,
  /** The room around a screen's content when the camera frames it, in pixels of its page. */
  contentMargin: 48,
} as const

/** Frames from the first up to, and not with, the second. */
export type FrameRange = readonly [from: number, end: number]

/** A film frame by frame, as its runtime plays it. Frames count from 0. */
export type LaunchFilmSchedule = {
  readonly version: string
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly frames: number
  /** Of the headings. */
  readonly look: {
    readonly font: string
    readonly color: string
    readonly size: number
    /** In the middle, unless another place is asked for. */
    readonly place?: WordsPlace | undefined
  }
  readonly shots: readonly ScheduledShot[]
  /** When no screen is seen, because a heading is on. */
  readonly hide: readonly FrameRange[]
  readonly blocks: readonly HeadingBlock[]
  readonly inputs: readonly TypedInput[]
}

/** A screen of the film. It is laid out as a page, over which the camera moves. */
export type ScheduledShot = {
  readonly id: string
  /** Its place in the film data. */
  readonly n: number
  readonly src: string
  readonly natural: readonly [width: number, height: number]
  readonly page: readonly [width: number, height: number]
  /** It has too few pixels to fill the frame, and is shown whole. */
  readonly card: boolean
  readonly from: number
  readonly end: number
  readonly wipe?: FrameRange
  /** Where the page lies in the frame, for each frame of the shot. */
  readonly cam: readonly (readonly [x: number, y: number, scale: number])[]
  /** For reading only; in seconds. */
  readonly stops: readonly { readonly at: number; readonly asked: number; readonly zoom: number }[]
}

/** A typed line while it is shown. */
export type ScheduledLine = {
  /** Its place among the plan's typed lines. */
  readonly n: number
  readonly text: string
  readonly dir: Direction
  /** When each character comes. */
  readonly due: readonly number[]
  /** When the first and the last letter come. */
  readonly first: number
  readonly last: number
  readonly from: number
  readonly to: number
}

/** Headings that are shown together, row under row. */
export type HeadingBlock = {
  readonly rows: readonly (readonly ScheduledLine[])[]
  readonly from: number
  /** When it starts to leave. */
  readonly out: number
  readonly end: number
  readonly caret: readonly FrameRange[]
}

/** A line typed into an input of a screen. */
export type TypedInput = {
  /** Its shot's place in the schedule. */
  readonly shot: number
  readonly line: ScheduledLine
  /** In pixels of the shot's page. */
  readonly box: readonly [x: number, y: number, width: number, height: number]
  readonly size: number
  readonly color: string
  readonly bg: string
  readonly font?: string
  /** When the placeholder is painted over. */
  readonly cover: FrameRange
  readonly caret: readonly FrameRange[]
}
