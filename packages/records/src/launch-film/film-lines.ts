import { type FrameRange, LAUNCH_FILM_RUNTIME } from './film-schedule.ts'
import { typedLetterFrames, wholeFrames } from './sound/key-taps.ts'
import type { TypedLine } from './sound/sound-plan.ts'

/** When each character of a line comes: the frames of its key taps. */
export function lineFrames({ text, start, framesPerLetter }: TypedLine, fps: number) {
  const first = wholeFrames(start * fps)
  return {
    due: [...text].map((_, index) => first + wholeFrames(index * framesPerLetter)),
    first,
    last: typedLetterFrames(text, first, framesPerLetter).at(-1)?.frame ?? first,
  }
}

/** When a blinking caret is on. */
export function blink(from: number, end: number): FrameRange[] {
  const { blinkFrames } = LAUNCH_FILM_RUNTIME
  const ranges: FrameRange[] = []
  for (let on = from; on < end; on += 2 * blinkFrames) ranges.push([on, Math.min(end, on + blinkFrames)])
  return ranges
}

/** The runs of frames from `from` up to `end` on which something holds. */
export function frameRuns(from: number, end: number, isPart: (frame: number) => boolean): FrameRange[] {
  const runs: [number, number][] = []
  for (let frame = from; frame < end; frame++) {
    if (!isPart(frame)) continue
    const open = runs.at(-1)
    if (open?.[1] === frame) open[1] += 1
    else runs.push([frame, frame + 1])
  }
  return runs
}
