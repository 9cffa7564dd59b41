import type { KeyboardEvent } from 'react'

const FOCUSABLE = 'button, input, textarea, select, a[href], [tabindex="0"]'

/**
 * Keeps Tab and Shift+Tab inside a dialog: a key-down handler for its element, and for a control that lies on top of the
 * dialog, which is its last stop.
 */
export function trapTab(
  event: KeyboardEvent<HTMLElement>,
  dialog: HTMLElement = event.currentTarget,
  onTop?: HTMLElement | null,
): void {
  if (event.key !== 'Tab') return
  const stops = [...dialog.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    stop => stop.matches(':enabled, a, [tabindex]') && stop.tabIndex >= 0 && stop.checkVisibility(),
  )
  const [first] = stops
  const last = stops.at(-1)
  const focused = document.activeElement
  const isOnTop = onTop ? focused === onTop : false
  const end = onTop?.checkVisibility({ visibilityProperty: true }) && !isOnTop ? onTop : undefined
  const target = event.shiftKey
    ? (isAt(focused, first) || focused === dialog || isOnTop) && (end ?? last)
    : (isAt(focused, last) || isOnTop) && (end ?? first)
  if (!target && stops.length > 0) return
  event.preventDefault()
  if (!target) return
  const chosen = stops.find(stop => inOneRadioGroup(stop, target) && stop.matches(':checked'))
  const next = chosen ?? target
  next.focus()
}

/** A group of radio buttons is one Tab stop. */
function isAt(focused: Element | null, stop: Element | undefined): boolean {
  return focused === stop || inOneRadioGroup(focused, stop)
}

function inOneRadioGroup(one: Element | null, other: Element | undefined): boolean {
  const name = radioName(one)
  return name !== '' && name === radioName(other)
}

function radioName(element: Element | null | undefined): string {
  return element instanceof HTMLInputElement && element.type === 'radio' ? element.name : ''
}
