import { postRandom } from '../../core/post-random.ts'
import { LAUNCH_FILM_SOUND } from './sound-numbers.ts'
import type { TypedLine } from './sound-plan.ts'

export type TypedLetter = { readonly letter: string; readonly frame: number }

export type KeyTap = TypedLetter & {
  readonly time: number
  /** Which of the two tap sounds. */
  readonly sample: 0 | 1
  readonly gain: number
}

/** A tap for every typed letter. The same seed gives the same taps. */
export function keyTaps(lines: readonly TypedLine[], fps: number, seed: string): readonly KeyTap[] {
  const random = postRandom(seed)
  const { min, max } = LAUNCH_FILM_SOUND.tap.gain
  return lines
    .flatMap(({ text, start, framesPerLetter }) =>
      typedLetterFrames(text, wholeFrames(start * fps), framesPerLetter),
    )
    .sort((one, other) => one.frame - other.frame)
    .map((typed, index) => ({
      ...typed,
      time: typed.frame / fps,
      sample: index % 2 === 0 ? 0 : 1,
      gain: Math.round((min + (max - min) * random()) * 1000) / 1000,
    }))
}

/** White space takes its time too, but is no letter. */
export function typedLetterFrames(
  text: string,
  startFrame: number,
  framesPerLetter: number,
): readonly TypedLetter[] {
  return [...text]
    .map((letter, index) => ({ letter, frame: startFrame + wholeFrames(index * framesPerLetter) }))
    .filter(({ letter }) => letter.trim() !== '')
}

/** Rounds up, but not what only floating point makes more than whole, as 0.1 × 30. */
export function wholeFrames(frames: number): number {
  return Math.max(0, Math.ceil(frames - 1e-9))
}
