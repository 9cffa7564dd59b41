import { clamp } from '@vellora/records/core/clamp.ts'
import type { KeyboardEvent } from 'react'

const SECONDS = new Map([
  ['ArrowRight', 1],
  ['ArrowUp', 1],
  ['ArrowLeft', -1],
  ['ArrowDown', -1],
])

/** A second for each press of an arrow key on a video's slider, whose own steps are made for dragging. */
export function seekWithArrows(event: KeyboardEvent<HTMLInputElement>, seek: (to: number) => void): void {
  const seconds = SECONDS.get(event.key)
  if (seconds === undefined) return
  event.preventDefault()
  const { valueAsNumber, max } = event.currentTarget
  seek(clamp(valueAsNumber + seconds, 0, Number(max)))
}
