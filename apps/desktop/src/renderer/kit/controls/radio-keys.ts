import type { KeyboardEvent } from 'react'
import { arrowMove } from './arrow-move.ts'

/** Arrow keys move the focus among a group's radios without picking one, where a pick is sent or saved at once. */
export function moveAmongRadios(event: KeyboardEvent<HTMLElement>): void {
  const radios = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="radio"], [type="radio"]')]
  const focused = radios.findIndex(radio => radio.matches(':focus'))
  const next = arrowMove(event.key, focused, radios.length)
  if (next === undefined) return
  event.preventDefault()
  radios[next]?.focus()
}
