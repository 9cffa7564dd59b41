import { clamp } from '../../core/clamp.ts'
import { milliseconds } from '../../core/rounding.ts'
import type { PlanTopic } from './talking.ts'
import type { FaceBox } from './talking-face.ts'
import { TALKING_PICTURE_MOVES, type TalkingPictureMove } from './talking-style.ts'
import type { CutTimeline } from './talking-timeline.ts'

/** Where and when 3D pictures show, in pixels of the frame and seconds. */
export const TALKING_PICTURES = {
  width: 1080,
  height: 1920,
  size: 360,
  /** How far in from the frame's side a picture rests, clear of what tall phones crop off. */
  side: 130,
  /** The smallest that a picture gets to stay clear of a near face. */
  least: 180,
  /** The top of the place high in the frame, for when there is none beside the face. */
  corner: 160,
  /** How long a picture stays, and from its end to the next one's start at least. */
  seconds: 3,
  between: 0.3,
  arrive: 0.45,
  leave: 0.3,
  /** How far the moves go: Float in, Rise up, Slide in, and Turn slowly in degrees each way. */
  travel: 70,
  rise: 140,
  slide: 260,
  tilt: 8,
} as const

const SMALLER_BY = 30
/** The height that pictures aim for when no face says one, and between which heights they may be. */
const MIDDLE = 760
const HIGHEST = 260
const LOWEST = 1200
const SHORTEST_TURN = 0.1

const COMES_FROM_BELOW: Readonly<Partial<Record<TalkingPictureMove, number>>> = {
  float_in: TALKING_PICTURES.travel,
  rise_up: TALKING_PICTURES.rise,
}

export type PicturePlace = { readonly x: number; readonly y: number; readonly size: number }

/** A topic's picture, and when and where it shows. */
export type PlacedPicture = PlanTopic &
  PicturePlace & {
    readonly start: number
    readonly end: number
    readonly move: TalkingPictureMove
  }

/** FFmpeg expressions of the time `t`: the picture's corner, and its turn in radians. */
export type PictureMotion = { readonly x: string; readonly y: string; readonly angle: string }

/** The one place of all pictures of a Post, clear of the face; the face is in pixels of the frame. */
export function restingPlace(face?: FaceBox): PicturePlace | undefined {
  const { width, size: largest, side, least, corner } = TALKING_PICTURES
  const isFaceRight = face !== undefined && face.x + face.width / 2 > width / 2
  const aim = face ? face.y + face.height / 2 : MIDDLE
  for (let size: number = largest; size >= least; size -= SMALLER_BY) {
    const left = side
    const right = width - side - size
    const level = Math.round(clamp(aim - size / 2, HIGHEST, LOWEST - size))
    for (const x of isFaceRight ? [left, right] : [right, left]) {
      const y = [level, corner].find(top => !covers({ x, y: top, size }, face))
      if (y !== undefined) return { x, y, size }
    }
  }
  return undefined
}

export function placeTalkingPictures(
  topics: readonly PlanTopic[],
  timeline: Pick<CutTimeline, 'words' | 'seconds'>,
  move: string,
  face?: FaceBox,
): readonly PlacedPicture[] {
  const place = restingPlace(face)
  if (!place) return []
  const known = TALKING_PICTURE_MOVES.find(({ id }) => id === move) ?? TALKING_PICTURE_MOVES[0]
  const starts = new Map(timeline.words.map(({ n, start }) => [n, start]))
  const timed = topics
    .flatMap(topic => {
      const start = starts.get(topic.word)
      return start === undefined ? [] : [{ topic, start }]
    })
    .toSorted((one, other) => one.start - other.start)
  return timed.map(({ topic, start }, index) => {
    const next = timed[index + 1]?.start ?? Number.POSITIVE_INFINITY
    const end = Math.min(start + TALKING_PICTURES.seconds, next - TALKING_PICTURES.between, timeline.seconds)
    return { ...topic, start: milliseconds(start), end: milliseconds(end), ...place, move: known.id }
  })
}

export function talkingPictureMotion({ x, y, start, end, move }: PlacedPicture): PictureMotion {
  const { width, arrive, slide, tilt } = TALKING_PICTURES
  const arrival = `(1-pow(1-${shareSince(start, arrive)},3))`
  const away = (distance: number) => (distance === 0 ? '' : `+${distance}*(1-${arrival})`)
  const turn = milliseconds((tilt * Math.PI) / 180)
  const shown = Math.max(SHORTEST_TURN, end - start)
  return {
    x: `${x}${away(move === 'slide_in' ? (x < width / 2 ? -slide : slide) : 0)}`,
    y: `${y}${away(COMES_FROM_BELOW[move] ?? 0)}`,
    angle: move === 'turn_slowly' ? `${turn}*(2*${shareSince(start, shown)}-1)` : '0',
  }
}

/** How much of a span has passed, from 0 to 1. */
function shareSince(from: number, seconds: number): string {
  return `clip((t-${milliseconds(from)})/${milliseconds(seconds)},0,1)`
}

/** Whether a picture reaches into the oval of the face. */
function covers({ x, y, size }: PicturePlace, face: FaceBox | undefined): boolean {
  if (!face) return false
  const [halfWidth, halfHeight] = [face.width / 2, face.height / 2]
  const middle = { x: face.x + halfWidth, y: face.y + halfHeight }
  const across = (clamp(middle.x, x, x + size) - middle.x) / halfWidth
  const down = (clamp(middle.y, y, y + size) - middle.y) / halfHeight
  return across ** 2 + down ** 2 < 1
}
