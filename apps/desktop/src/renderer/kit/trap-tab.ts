/*
 * Lets the browser move focus between a dialog's controls and steps in only at the ends, where it
 * wraps round.
 */
import type { KeyboardEvent } from 'react'

const FOCUSABLE = 'button, input, textarea, select, a[href], [tabindex="0"]'

/** Keeps Tab and Shift+Tab inside a dialog: a key-down handler for its element. */
export function trapTab(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Tab') return
  const dialog = event.currentTarget
  const stops = [...dialog.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    stop => stop.matches(':enabled, a, [tabindex]') && stop.tabIndex >= 0 && stop.checkVisibility(),
  )
  const [first] = stops
  const last = stops.at(-1)
  const focused = document.activeElement
  const target = event.shiftKey
    ? (focused === first || focused === dialog) && last
    : focused === last && first
  // Without stops the key is still swallowed, so focus stays put; one lone stop is both ends and
  // gets focus again.
  if (!target && stops.length > 0) return
  event.preventDefault()
  if (target) target.focus()
}
