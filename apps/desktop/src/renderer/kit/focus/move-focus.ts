import type { KeyboardEvent } from 'react'
import { isRightToLeft } from './presses.ts'

/** Moves the focus among a menu's items and round its ends. Returns whether the key was one that does. */
export function moveFocus(
  items: readonly HTMLElement[],
  key: string,
  onward = 'ArrowDown',
  back = 'ArrowUp',
): boolean {
  const at = items.findIndex(item => item.matches(':focus'))
  const next = new Map([
    [onward, at + 1],
    [back, at < 0 ? -1 : at - 1],
    ['Home', 0],
    ['End', -1],
  ]).get(key)
  if (next === undefined) return false
  items.at(next % items.length)?.focus()
  return true
}

/** The key-down handler of a tab list, in which Tab stops at the selected tab only. */
export function moveAmongTabs(event: KeyboardEvent<HTMLElement>): void {
  const tabs = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')]
  const [onward, back] = isRightToLeft() ? ['ArrowLeft', 'ArrowRight'] : ['ArrowRight', 'ArrowLeft']
  if (moveFocus(tabs, event.key, onward, back)) event.preventDefault()
}
