import { ignoreKeyPresses } from '../presses/late-key.ts'
import { LATE_PRESS_MS } from '../presses/late-press.ts'

/**
 * The same control of the other items in its list: those after it, and then those before it, the nearest first. To be
 * asked while the control's item is still there.
 */
export function nextAlike(control: HTMLElement): readonly HTMLElement[] {
  const item = control.closest('[data-slide]')
  const list = item?.closest('.vl-slides')
  if (!item || !list) return []
  const items = [...list.querySelectorAll('[data-slide]')]
  const place = items.indexOf(item)
  return [...items.slice(place + 1), ...items.slice(0, place).reverse()]
    .flatMap(other => [...other.querySelectorAll('button')])
    .filter(other => isAlike(other, control))
}

/** Of several buttons with the same words one may stand out. Those without words are told apart by their looks. */
function isAlike({ className, textContent }: Element, control: Element): boolean {
  return textContent === control.textContent && (textContent !== '' || className === control.className)
}

/** An item that moved to another list, as a Post does to another day, is another element there. */
export function drawnAnew({ dataset: { focusKey } }: HTMLElement): readonly HTMLElement[] {
  return focusKey === undefined ? [] : drawnFor(focusKey)
}

export function drawnFor(focusKey: string): readonly HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(`[data-focus-key="${CSS.escape(focusKey)}"]`)]
}

/**
 * Focuses the first that takes it. Nothing moves under a pointer, and a second press that was meant for the control
 * before does nothing here. Escape presses none, so what follows it is meant for this one.
 */
export function focusOneOf(controls: readonly HTMLElement[], lastKey?: string): void {
  for (const control of controls) {
    control.focus({ preventScroll: true })
    if (document.activeElement !== control) continue
    if (lastKey !== 'Escape') ignoreKeyPresses(control, performance.now() + LATE_PRESS_MS)
    if (control.matches(':focus-visible')) control.scrollIntoView({ block: 'nearest' })
    return
  }
}
