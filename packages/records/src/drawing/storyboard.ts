import type { MeasuredBlueprint } from '../blueprint/measured-blueprint.ts'
import {
  fieldsOf,
  firstProblems,
  isInteger,
  isNumber,
  isPositive,
  isText,
  matchesPattern,
  type ReadResult,
  readList,
  unreadable,
} from '../core/parsed.ts'
import { toDecimals } from '../core/rounding.ts'
import { oneOf, type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'

export const STORYBOARD_FILE = 'storyboard.json'

const STILL_PLACES = ['start', 'middle'] as const

const readStill = readerOf({
  part: isText,
  at: oneOf(STILL_PLACES),
  frame: isInteger,
  second: isNumber,
  /** In the Storyboard's folder; stills of one frame share it. */
  file: value => matchesPattern(/^[^/\\]+$/, value),
})
export type StoryboardStill = Read<typeof readStill>

/** Still pictures of a drawn video, by which an AI can judge it. */
export type Storyboard = {
  readonly storyboard: 1
  readonly fps: number
  readonly stills: readonly StoryboardStill[]
}

/** The first and the middle frame of every Part that is in the video; of pictures, each one. */
export function storyboardStills(blueprint: MeasuredBlueprint): readonly StoryboardStill[] {
  const { parts, frames, fps, stillPages } = blueprint
  if (stillPages !== undefined) return pictureStills(blueprint, stillPages)
  return parts.flatMap(part => {
    const from = Math.max(0, part.from)
    const to = Math.min(frames, part.to)
    if (to <= from) return []
    return STILL_PLACES.map(at => {
      const frame = at === 'start' ? from : from + Math.floor((to - from) / 2)
      return { part: part.id, at, frame, second: frameSecond(frame, fps), file: storyboardFile(frame) }
    })
  })
}

function pictureStills({ parts, fps }: MeasuredBlueprint, pages: number): readonly StoryboardStill[] {
  return Array.from({ length: pages }, (_, page) => {
    const frame = page * fps + Math.floor(fps / 2)
    return parts
      .filter(({ from, to }) => from <= frame && frame < to)
      .map(({ id }) => ({
        part: id,
        at: 'middle' as const,
        frame,
        second: frameSecond(frame, fps),
        file: storyboardFile(frame),
      }))
  }).flat()
}

export function storyboardFrames(stills: readonly StoryboardStill[]): readonly number[] {
  return [...new Set(stills.map(({ frame }) => frame))].sort((one, other) => one - other)
}

export function storyboardFile(frame: number): string {
  return `still-${String(frame).padStart(5, '0')}.png`
}

/** A frame's start, rounded up to the microsecond so that it is never a moment of the frame before. */
export function frameSecond(frame: number, fps: number): number {
  return Math.ceil(toDecimals((frame * 1e6) / fps, 3)) / 1e6
}

export function readStoryboard(value: unknown): ReadResult<Storyboard> {
  const { storyboard, fps, stills } = fieldsOf(value)
  const top = t('The Storyboard')
  if (storyboard !== 1 || !isPositive(fps) || !Array.isArray(stills)) {
    return unreadable(t('{top}: is not { storyboard: 1, fps, stills }.', { top }))
  }
  const read = readList(stills, readStill, n =>
    t('{top}: still {number} is not { part, at, frame, second, file }.', { top, number: n }),
  )
  return firstProblems(read.ok ? { ok: true, value: { storyboard, fps, stills: read.value } } : read, 1)
}
