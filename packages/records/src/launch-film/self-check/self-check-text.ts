/*
 * Places findings in the film's scenes, orders them and writes seconds, pixels and quotes in one
 * manner.
 */
import { limitFindings } from '../../drawing/drawing-self-check.ts'
import { type FilmScene, inTimeOrder } from '../sound/sound-plan.ts'
import type { SelfCheckFinding } from './self-check.ts'

const LONGEST_QUOTE = 60

/** The id of the scene that a second falls in. */
export function shotAt(shots: readonly FilmScene[], seconds: number): string | undefined {
  // The tiny slack lets a second computed just under a start, such as 9.9999999999 for 10, fall in
  // the scene that starts there. Before the first start there is no scene.
  const started = inTimeOrder(shots).filter(({ start }) => start <= seconds + 1e-9)
  // Of scenes that start together, the first in order is taken.
  return started.find(({ start }) => start === started.at(-1)?.start)?.id
}

export function findingAt(
  shots: readonly FilmScene[],
  seconds: number,
): Pick<SelfCheckFinding, 'seconds' | 'shot'> {
  const shot = shotAt(shots, seconds)
  return { seconds, ...(shot !== undefined && { shot }) }
}

/** The page's own findings first, then by time; only so many are kept. */
export function orderFindings(findings: readonly SelfCheckFinding[]): readonly SelfCheckFinding[] {
  return limitFindings(findings.toSorted((one, other) => (one.seconds ?? -1) - (other.seconds ?? -1)))
}

export function clockText(seconds: number): string {
  return `${seconds.toFixed(2)} s`
}

export function pixelsText(pixels: number): string {
  return `${Math.round(pixels * 10) / 10} px`
}

export function quotedText(text: string): string {
  // 57 characters and the three dots make exactly 60.
  return `"${text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE - 3)}...` : text}"`
}
