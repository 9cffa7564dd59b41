import { clamp } from '@vellora/records/core/clamp.ts'

/** How much of a move is done, from 0 to 1, so many frames after its start. */
export function shareDone(frames: number, length: number): number {
  return clamp(frames / length, 0, 1)
}

export function easeOut(share: number): number {
  return 1 - (1 - share) ** 3
}

/** Goes a tenth past its end and comes back. */
export function overshoot(share: number): number {
  const left = share - 1
  return 1 + 2.7 * left ** 3 + 1.7 * left ** 2
}

export function between(from: number, to: number, share: number): number {
  return from + (to - from) * share
}
