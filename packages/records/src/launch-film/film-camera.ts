import { clamp } from '../core/clamp.ts'
import { roundTo2, roundTo4 } from '../core/rounding.ts'
import { LAUNCH_FILM_RUNTIME } from './film-schedule.ts'
import { LAUNCH_FILM } from './launch-film.ts'
import type { CaptureBox, ScreenPicture } from './screens.ts'
import { LAUNCH_FILM_SELF_CHECK } from './self-check/self-check.ts'

const { width: WIDTH, height: HEIGHT } = LAUNCH_FILM
const { cutScreen } = LAUNCH_FILM_SELF_CHECK.camera
/** Who asks for a zoom from here on wants to go in. */
const GOES_IN = roundTo2((cutScreen.from + cutScreen.to) / 2)
/** How much of the film's height a screen takes that is higher than the film. */
const TALL_SHARE = 0.94
/** A picture that is higher for its width is a long page, not a screen. Only a phone's has fewer pixels than the film. */
const TALLEST_SCREEN = { phone: 2.4, other: 1.5 }

/** A picture laid out as a page as wide as the film. */
export type ScreenFit = {
  readonly page: readonly [width: number, height: number]
  /** The scale at which the page fills the frame. */
  readonly base: number
  /** The zoom at which one pixel of the picture covers one of the film. */
  readonly ceiling: number
  /** The zoom at which all of the picture is seen. */
  readonly whole: number
  /** It has too few pixels to fill the frame, and is shown whole. */
  readonly card: boolean
}

/** The middle of the frame in pixels of the page, and the zoom. */
export type View = readonly [x: number, y: number, zoom: number]

export function screenFit({ width, height }: Pick<ScreenPicture, 'width' | 'height'>): ScreenFit {
  const pageHeight = (WIDTH * height) / width
  const base = Math.max(1, HEIGHT / pageHeight)
  const ceiling = width / (WIDTH * base)
  const card = ceiling < 1 - 1e-9
  const filling = HEIGHT / (pageHeight * base)
  const isScreen = height <= TALLEST_SCREEN[card ? 'phone' : 'other'] * width
  const whole = filling * cutScreen.from < 1 && isScreen ? filling * TALL_SHARE : 1
  return { page: [WIDTH, pageHeight], base, ceiling, whole, card }
}

/** A screen is shown whole or clearly closer, never at a zoom that only cuts its edges, and never past its own pixels. */
export function stopZoom(asked: number, { ceiling, whole, card }: ScreenFit): number {
  if (card) return Math.min(ceiling, whole)
  const sharp = clamp(asked, 1, Math.max(1, ceiling))
  const closer = sharp >= GOES_IN && ceiling >= cutScreen.to ? cutScreen.to : 1
  const zoom = sharp <= cutScreen.from || sharp >= cutScreen.to ? sharp : closer
  return whole < 1 && (asked < GOES_IN || zoom < whole * cutScreen.to) ? whole : zoom
}

/** Keeps a stop on the screen's content, and goes in on content that would be lost in a whole screen. */
export function framedStop(view: View, fit: ScreenFit, content: CaptureBox | undefined): View {
  if (fit.card || !content || content.width <= 0 || content.height <= 0) return view
  const [x, y, asked] = view
  const { contentMargin } = LAUNCH_FILM_RUNTIME
  const grown = (from: number, size: number, most: number) =>
    [Math.max(0, from - contentMargin), Math.min(most, from + size + contentMargin)] as const
  const [left, right] = grown(content.x, content.width, fit.page[0])
  const [top, bottom] = grown(content.y, content.height, fit.page[1])
  const filling = Math.min(WIDTH / (right - left), HEIGHT / (bottom - top)) / fit.base
  const zoom = asked <= 1 && filling >= cutScreen.to ? stopZoom(filling, fit) : asked
  if (zoom <= 1) return [x, y, zoom]
  const scale = zoom * fit.base
  return [centreWithin(x, left, right, WIDTH / scale), centreWithin(y, top, bottom, HEIGHT / scale), zoom]
}

/** Where the page lies in the frame for a view. */
export function frameCamera(
  [x, y, zoom]: View,
  { page, base }: ScreenFit,
): readonly [x: number, y: number, scale: number] {
  const scale = zoom * base
  return [
    roundTo2(WIDTH / 2 - centreWithin(x, 0, page[0], WIDTH / scale) * scale),
    roundTo2(HEIGHT / 2 - centreWithin(y, 0, page[1], HEIGHT / scale) * scale),
    roundTo4(scale),
  ]
}

/** The ease of a move: the cubic Bézier curve with the handles (0.42, 0) and (0.18, 1). */
export function glide(progress: number): number {
  if (progress <= 0 || progress >= 1) return clamp(progress, 0, 1)
  const curve = (along: number, first: number, second: number) =>
    3 * (1 - along) ** 2 * along * first + 3 * (1 - along) * along ** 2 * second + along ** 3
  let [low, high] = [0, 1]
  for (let halving = 0; halving < 40; halving++) {
    const middle = (low + high) / 2
    if (curve(middle, 0.42, 0.18) < progress) low = middle
    else high = middle
  }
  return curve((low + high) / 2, 0, 1)
}

/** A centre that keeps a frame of this span between two edges; their middle when they are closer than that. */
function centreWithin(centre: number, from: number, to: number, span: number): number {
  return to - from <= span ? (from + to) / 2 : clamp(centre, from + span / 2, to - span / 2)
}
