import { isNumber, isString } from '../../core/parsed.ts'
import { roundTo2 } from '../../core/rounding.ts'
import { type Read, readerOf } from '../../core/shape.ts'
import type { BeatShot } from './beat-shots.ts'
import type { FrameRange } from './shot-starts.ts'

/** A stretch of a video; the footage of a Post is its stretches one after another. */
export const readFootageStretch = readerOf({ footage: isString, from: isNumber, seconds: isNumber })
export type FootageStretch = Read<typeof readFootageStretch>

/** What a Post played of a video, in its seconds. */
export const readPlayedPart = readerOf({ footage: isString, from: isNumber, to: isNumber })
export type PlayedPart = Read<typeof readPlayedPart>

/** What the shots of a Post play of each video. */
export function playedFootage(
  shots: readonly Pick<BeatShot, 'from' | 'footageFrom' | 'rate'>[],
  frames: number,
  fps: number,
  stretches: readonly FootageStretch[],
): readonly PlayedPart[] {
  return shots.flatMap(({ from, footageFrom, rate = 1 }, index) => {
    const length = Math.ceil(((shots[index + 1]?.from ?? frames) - from) * rate)
    const [start, end] = [footageFrom / fps, (footageFrom + length) / fps]
    return placed(stretches).flatMap(({ footage, from: videoStart, seconds, offset }) => {
      const first = Math.max(start, offset)
      const last = Math.min(end, offset + seconds)
      const toVideo = (second: number) => roundTo2(videoStart + second - offset)
      return first < last ? [{ footage, from: toVideo(first), to: toVideo(last) }] : []
    })
  })
}

/** For each earlier Post, the frames of this Post's footage that it played. */
export function footageToAvoid(
  earlier: readonly (readonly PlayedPart[])[],
  stretches: readonly FootageStretch[],
  fps: number,
): readonly (readonly FrameRange[])[] {
  return earlier.map(parts =>
    placed(stretches).flatMap(({ footage, from: videoStart, seconds, offset }) =>
      parts.flatMap((part): readonly FrameRange[] => {
        const first = Math.max(part.from, videoStart)
        const last = Math.min(part.to, videoStart + seconds)
        const frameOf = (second: number) => (offset + second - videoStart) * fps
        return part.footage === footage && first < last
          ? [[Math.floor(frameOf(first)), Math.ceil(frameOf(last))]]
          : []
      }),
    ),
  )
}

/** The stretches with the second of the footage at which each starts. */
function placed(
  stretches: readonly FootageStretch[],
): readonly (FootageStretch & { readonly offset: number })[] {
  let offset = 0
  return stretches.map(stretch => {
    const start = offset
    offset += stretch.seconds
    return { ...stretch, offset: start }
  })
}
