import { clamp } from '../../core/clamp.ts'
import { median } from '../../core/median.ts'
import { milliseconds } from '../../core/rounding.ts'
import type { ClipBox } from '../clip/clip.ts'

/** A frame of a video, and the faces that were seen in it. */
export type FaceFrame = {
  readonly width: number
  readonly height: number
  readonly faces: readonly ClipBox[]
}

/** Where the face is in a clip, in its whole pixels. */
export type FaceBox = {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

const LOOK_EVERY_SECONDS = 2
const LOOKS_MOST = 30
/** A face counts when at least one frame in so many shows one. */
const SEEN_ONCE_IN = 3

/** The moments at which a clip is looked at for the face: the middles of equal slices. */
export function talkingFaceTimes(seconds: number): readonly number[] {
  const count = clamp(Math.floor(seconds / LOOK_EVERY_SECONDS), 1, LOOKS_MOST)
  return Array.from({ length: count }, (_, index) => milliseconds(((index + 0.5) * seconds) / count))
}

export function talkingFace(frames: readonly FaceFrame[]): FaceBox | undefined {
  const faces = frames.flatMap(largestFace)
  if (faces.length === 0 || faces.length * SEEN_ONCE_IN < frames.length) return undefined
  const left = median(faces.map(({ x }) => x))
  const top = median(faces.map(({ y }) => y))
  const right = median(faces.map(({ x, w }) => x + w))
  const bottom = median(faces.map(({ y, h }) => y + h))
  return {
    x: Math.round(left),
    y: Math.round(top),
    width: Math.round(right - left),
    height: Math.round(bottom - top),
  }
}

function largestFace({ faces }: FaceFrame): readonly ClipBox[] {
  return faces.toSorted((one, other) => other.w * other.h - one.w * one.h).slice(0, 1)
}
