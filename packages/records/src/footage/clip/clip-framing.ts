import { clamp } from '../../core/clamp.ts'
import { median } from '../../core/median.ts'
import type { FaceFrame } from '../talking/talking-face.ts'
import type { ClipBox } from './clip.ts'

export const CLIP_FRAME = { width: 1080, height: 1920 } as const
/** The band on top that shows the Creator's face camera. */
export const STACKED_CAMERA_HEIGHT = 640
/** The band below it that shows the gameplay. */
export const STACKED_GAME_HEIGHT = CLIP_FRAME.height - STACKED_CAMERA_HEIGHT

const CAMERA_SHAPE = CLIP_FRAME.width / STACKED_CAMERA_HEIGHT
const GAME_SHAPE = CLIP_FRAME.width / STACKED_GAME_HEIGHT

/** A camera smaller than this shows too little to be set on top. */
const SMALLEST_CAMERA = 32

/** A camera that covers more of the gameplay than this would leave little of it to see. */
const MOST_COVERED = 0.25

/** What tells a face camera from other faces; all but the last are shares. */
const FACECAM_FIND = {
  /** Of the frames, so many show the face. */
  seenIn: 0.6,
  /** Of the frame's width, a still face moves no more than this. */
  stillWithin: 0.05,
  /** A narrower face is a portrait on the game's own screen. */
  smallestFace: 0.02,
  /** A wider face is the footage itself. */
  widestFace: 0.25,
  /** A face this near the frame's middle is the footage as well. */
  middle: 0.2,
  /** The camera shows so many heights of the face: head, shoulders and headset. */
  faceHeights: 3,
} as const

type Size = { readonly width: number; readonly height: number }
type Point = { readonly x: number; readonly y: number }

/** How a Clip becomes an upright video. */
export type FramingPlan =
  | { readonly kind: 'fitted' }
  | {
      readonly kind: 'stacked_given' | 'stacked_found'
      /** What the band on top shows of the Clip's picture. */
      readonly camera: ClipBox
      /** What the band below shows of it. */
      readonly game: ClipBox
      /** What the face camera covers of the gameplay; it is blurred, so that the Creator is not seen twice. */
      readonly cover: ClipBox | null
    }

/** One face in one place, in all frames that show it. */
type FaceGroup = { readonly faces: ClipBox[]; readonly frames: Set<FaceFrame>; place: Point }

export function clipFraming(picture: Size, facecam: ClipBox | null, isFound = false): FramingPlan {
  const whole = { x: 0, y: 0, w: picture.width, h: picture.height }
  const inside = facecam && overlap(facecam, whole)
  if (!inside || inside.w < SMALLEST_CAMERA || inside.h < SMALLEST_CAMERA) return { kind: 'fitted' }
  const game = gameBox(picture, inside)
  const cover = overlap(game, inside)
  if (cover && cover.w * cover.h > MOST_COVERED * game.w * game.h) return { kind: 'fitted' }
  return {
    kind: isFound ? 'stacked_found' : 'stacked_given',
    camera: cropToShape(inside, CAMERA_SHAPE),
    game,
    cover,
  }
}

/** Finds a Creator's face camera: a face that stays in one place, away from the middle of the picture. */
export function facecamFromFaces(frames: readonly FaceFrame[]): ClipBox | null {
  const [frame] = frames
  if (!frame) return null
  const seenAtLeast = Math.ceil(frames.length * FACECAM_FIND.seenIn)
  const best = faceGroups(frames, frame)
    .filter(group => group.frames.size >= seenAtLeast && !isInMiddle(group.place, frame))
    .toSorted(
      (one, other) =>
        other.frames.size - one.frames.size ||
        faceArea(other) - faceArea(one) ||
        fromMiddle(other.place, frame) - fromMiddle(one.place, frame),
    )
    .at(0)
  return best ? cameraAround(best, frame) : null
}

/** The gameplay beside the camera where there is room, else in the middle. */
function gameBox({ width, height }: Size, camera: ClipBox): ClipBox {
  const h = even(Math.min(height, width / GAME_SHAPE))
  const w = even(h * GAME_SHAPE)
  const centred = Math.round((width - w) / 2)
  const beside = [camera.x - w, camera.x + camera.w]
    .filter(x => x >= 0 && x + w <= width)
    .toSorted((one, other) => Math.abs(one - centred) - Math.abs(other - centred))
  const isCovered = overlap({ x: centred, y: 0, w, h }, camera) !== null
  return { x: (isCovered ? beside[0] : undefined) ?? centred, y: Math.round((height - h) / 2), w, h }
}

function faceGroups(frames: readonly FaceFrame[], { width }: Size): readonly FaceGroup[] {
  const groups: FaceGroup[] = []
  for (const frame of frames) {
    for (const face of frame.faces) {
      if (face.w < FACECAM_FIND.smallestFace * width || face.w > FACECAM_FIND.widestFace * width) continue
      const place = middleOf(face)
      const near = groups.find(group => distance(group.place, place) <= FACECAM_FIND.stillWithin * width)
      const group = near ?? { faces: [], frames: new Set(), place }
      if (!near) groups.push(group)
      group.faces.push(face)
      group.frames.add(frame)
      const middles = group.faces.map(middleOf)
      group.place = { x: median(middles.map(({ x }) => x)), y: median(middles.map(({ y }) => y)) }
    }
  }
  return groups
}

function cameraAround({ faces, place }: FaceGroup, frame: Size): ClipBox {
  const tall = median(faces.map(({ h }) => h)) * FACECAM_FIND.faceHeights
  const scale = Math.min(1, frame.width / (tall * CAMERA_SHAPE), frame.height / tall)
  const h = Math.round(tall * scale)
  const w = Math.min(frame.width, Math.round(h * CAMERA_SHAPE))
  return {
    x: clamp(Math.round(place.x - w / 2), 0, frame.width - w),
    y: clamp(Math.round(place.y - h / 2), 0, frame.height - h),
    w,
    h,
  }
}

function isInMiddle(place: Point, { width, height }: Size): boolean {
  return (
    Math.abs(place.x - width / 2) < FACECAM_FIND.middle * width &&
    Math.abs(place.y - height / 2) < FACECAM_FIND.middle * height
  )
}

function faceArea({ faces }: FaceGroup): number {
  return median(faces.map(({ w }) => w)) * median(faces.map(({ h }) => h))
}

function fromMiddle(place: Point, { width, height }: Size): number {
  return distance(place, { x: width / 2, y: height / 2 })
}

function middleOf({ x, y, w, h }: ClipBox): Point {
  return { x: x + w / 2, y: y + h / 2 }
}

function distance(one: Point, other: Point): number {
  return Math.hypot(one.x - other.x, one.y - other.y)
}

/** The largest part of a box that has a shape, from the box's middle. */
function cropToShape({ x, y, w, h }: ClipBox, shape: number): ClipBox {
  const width = Math.min(w, h * shape)
  const height = width / shape
  return {
    x: Math.round(x + (w - width) / 2),
    y: Math.round(y + (h - height) / 2),
    w: even(width),
    h: even(height),
  }
}

function overlap(one: ClipBox, other: ClipBox): ClipBox | null {
  const x = Math.max(one.x, other.x)
  const y = Math.max(one.y, other.y)
  const w = Math.min(one.x + one.w, other.x + other.w) - x
  const h = Math.min(one.y + one.h, other.y + other.h) - y
  return w > 0 && h > 0 ? { x, y, w, h } : null
}

/** Videos are encoded in pairs of pixels. */
function even(value: number): number {
  return Math.max(2, 2 * Math.floor(value / 2))
}
