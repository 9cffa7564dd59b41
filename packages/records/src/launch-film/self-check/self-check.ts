import type { DrawingBox } from '../../drawing/drawing-marks.ts'
import { DRAWING_SELF_CHECK } from '../../drawing/drawing-self-check.ts'

const { shownOpacity, coverOpacity, clippedPixels, edgePixels } = DRAWING_SELF_CHECK

/** What the self-check holds a film's page to. */
export const LAUNCH_FILM_SELF_CHECK = {
  fixRounds: 2,
  handOffPixels: 1,
  /** The most frames without a copy that still make one hand-off. */
  handOffGapFrames: 2,
  /** Copies at least this opaque are on the screen together. */
  crossfadeOpacity: 0.2,
  shownOpacity,
  coverOpacity,
  readableOpacity: 0.9,
  headingHoldSeconds: 0.9,
  letterSlackFrames: 1,
  pillHoldSeconds: 2,
  pillMarginPixels: 100,
  safeMarginPixels: { x: 96, y: 54 },
  logoAppearances: 2,
  /** A shorter gap is a flicker. */
  logoGapSeconds: 1,
  durationSlackSeconds: 0.5,
  clippedPixels,
  edgePixels,
  /** In luma, from 0 to 255. */
  blank: { range: 4, black: 18, blackPeak: 48 },
  /** How long an empty input is seen, with the camera still, before its first letter. */
  placeholderSeconds: 0.9,
  camera: {
    movedPixels: 0.05,
    /** A shorter stop is not judged. */
    stillSeconds: 0.5,
    /** The longest that a move may take. */
    glideBeats: 2.4,
    /** A longer zoom, or a longer pan, creeps. */
    longestMoveBeats: 4,
    longestPanBeats: 8,
    /** Less than this is neither a zoom nor a pan. */
    drift: { zoom: 1.02, pixels: 6 },
    /** A screen drawn larger than this many times its own pixels is blurred. */
    sharpZoom: 1.02,
    /** Zooms between these only cut the edges of a whole screen. */
    cutScreen: { from: 1.02, to: 1.3 },
    /** Width over height of a picture that is a whole screen. */
    wholeAspect: { min: 1.5, max: 1.8 },
  },
} as const

/** What the machine measures, for its reports. */
export const LAUNCH_FILM_SELF_CHECKED = [
  { rule: 'hand-off', about: 'the copies of a hand-off lie on each other to within 1 px' },
  { rule: 'typing', about: "every line is typed a letter at a time, on the plan's frames" },
  { rule: 'caret', about: "a heading's caret shows only after its last letter" },
  { rule: 'hold', about: 'a heading holds about 1 s after it is typed' },
  { rule: 'placeholder', about: "an input's placeholder is seen for about 1 s first" },
  { rule: 'camera', about: 'the camera glides and lands, and no screen is blurred or has its edges cut' },
  { rule: 'pill', about: 'pills and toasts hold at least 2 s' },
  { rule: 'logo', about: 'the logo appears twice and never flickers' },
  { rule: 'safe', about: 'words stay inside the safe margins' },
  { rule: 'clipped', about: 'no letter is cut off by its box' },
  { rule: 'overlap', about: 'nothing lies on the words' },
  { rule: 'words', about: 'there is no stand-in word and no ellipsis' },
  { rule: 'page', about: 'the page loads without an error, a missing file or the internet' },
  { rule: 'duration', about: "the film is as long as the plan's music" },
  { rule: 'blank', about: 'no frame is black or empty' },
  { rule: 'screen', about: 'every screen is seen' },
] as const

export type SelfCheckFinding = {
  readonly rule: (typeof LAUNCH_FILM_SELF_CHECKED)[number]['rule']
  /** Absent for a finding about the page as a whole. */
  readonly seconds?: number
  /** The id of the plan's scene at that second. */
  readonly shot?: string
  readonly problem: string
  readonly fix: string
}

export type FilmRole = 'heading' | 'pill' | 'toast' | 'caret' | 'logo' | 'text' | 'background'

/** The page's marked elements, and where each is on every frame. */
export type FilmTrace = {
  readonly elements: readonly {
    readonly handOff?: string | null
    readonly role?: FilmRole | null
    readonly label: string
  }[]
  readonly frames: readonly (readonly FilmMark[])[]
  /** Absent when the page could not be traced. */
  readonly camera?: CameraViews
}

/** `element` is its place among the trace's elements. */
export type FilmMark = { readonly element: number; readonly opacity: number; readonly box: DrawingBox }

/** The picture that fills the frame, where it is drawn, and its own size. */
export type CameraView = {
  readonly picture: string
  readonly box: DrawingBox
  readonly natural: readonly [width: number, height: number]
}

/** One for each frame; null where no picture fills it. */
export type CameraViews = readonly (CameraView | null)[]

/** A typed line, measured on each frame of its window. */
export type TypedLineProbe = {
  readonly found: boolean
  /** Otherwise it is typed into an input. */
  readonly heading: boolean
  readonly from: number
  readonly letters: readonly number[]
  readonly opacity: readonly number[]
  readonly caret: readonly boolean[]
}

export type PageFacts = {
  /** Whether the page registered its main timeline. */
  readonly timeline: boolean
  readonly timelineSeconds: number
  /** What the root's `data-duration` says. */
  readonly rootSeconds?: number | null
  readonly texts: readonly string[]
  readonly cutWithEllipsis: readonly string[]
  readonly errors: readonly string[]
  readonly missing: readonly string[]
  readonly network: readonly string[]
}

/** The luma of a snapshot, from 0 to 255. */
export type FrameLevels = {
  readonly seconds: number
  readonly min: number
  readonly max: number
  readonly average: number
}

/** A shot whose screen never shows; `seconds` is where it was first looked for. */
export type UnseenScreen = {
  readonly shot: string
  readonly screen: string
  readonly seconds: number
  readonly from: number
  readonly to: number
}
