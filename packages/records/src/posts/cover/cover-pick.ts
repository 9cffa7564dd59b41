import {
  checkedValue,
  isNumber,
  isPositive,
  isRecord,
  isWholePositive,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { closedObject } from '../../recipes/answer-fields.ts'
import type { StepSchema } from '../../recipes/answer-schema.ts'

export const COVER_SPREAD_FRAMES = 8

/** The frames that are spread over the video, and the render's own moment. */
export const COVER_MOST_FRAMES = COVER_SPREAD_FRAMES + 1

/** A spread frame nearer than this to the render's moment would show the same. */
const BLINK_MS = 500

/** The AI's answer: the number of a frame on the sheet, and one sentence on why. */
export type CoverPick = { readonly frame: number; readonly why: string }

/** The moments of the frames on the sheet, in milliseconds; the render's own moment comes first. */
export function coverFrameTimes({
  lengthSeconds,
  renderMs,
}: {
  readonly lengthSeconds: number
  readonly renderMs?: number | null
}): readonly number[] {
  if (!isPositive(lengthSeconds)) return []
  const length = lengthSeconds * 1000
  const spread = Array.from({ length: COVER_SPREAD_FRAMES }, (_, slice) =>
    Math.round(((slice + 0.5) * length) / COVER_SPREAD_FRAMES),
  )
  if (!isNumber(renderMs) || renderMs < 0 || renderMs >= length) return spread
  const first = Math.round(renderMs)
  return [first, ...spread.filter(moment => Math.abs(moment - first) >= BLINK_MS)]
}

/** The form that the AI must answer in. */
export function coverPickSchema(frames: number): StepSchema {
  const description = 'The number of the frame to use as the cover.'
  const fields = {
    frame: { type: 'integer', minimum: 1, maximum: frames, description },
    why: { type: 'string', description: 'One sentence on why this frame is the best cover.' },
  }
  return closedObject(fields, ['why'])
}

export function coverPickPrompt({
  sheet,
  frames,
  renderPick,
}: {
  readonly sheet: string
  readonly frames: number
  /** Whether frame 1 is the render's own moment. */
  readonly renderPick: boolean
}): string {
  return [
    `Look at the picture ${sheet}: it is a sheet of ${frames} numbered frames of a finished short video.`,
    'Pick the one frame that makes the best cover: it shows what the video is about, it is sharp, its text is whole and readable, it is not black or half faded, and it would make a person stop scrolling.',
    ...(renderPick
      ? ["Frame 1 is the one that the video's own rule would use: keep it unless another is clearly better."]
      : []),
    `Answer with the number of the frame, from 1 to ${frames}, and one sentence on why.`,
  ].join('\n')
}

export function readCoverPick(answer: unknown, frames: number): ReadResult<CoverPick> {
  if (!isRecord(answer)) return unreadable('The cover pick is not an object.')
  const { frame, why = '' } = answer
  const isFrame = isWholePositive(frame) && frame <= frames
  return checkedValue(isFrame && typeof why === 'string' ? { frame, why: why.trim() } : undefined, [
    !isFrame && `The cover pick is not a frame number from 1 to ${frames}.`,
    typeof why !== 'string' && 'The reason for the cover pick is not text.',
  ])
}
