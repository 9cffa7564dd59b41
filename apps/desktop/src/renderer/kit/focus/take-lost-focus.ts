let standIn: Element | undefined

/** Focuses the element if nothing has the focus, as after the focused control was removed. */
export function takeLostFocus(element: HTMLElement | null): void {
  if (isFocusFree()) element?.focus({ preventScroll: true })
}

/** Nothing has the focus, or only what took it up while the pressed control was at work. */
export function isFocusFree(): boolean {
  const focused = document.activeElement
  return focused === document.body || (focused !== null && focused === standIn)
}

/** What has the focus now gives it up to whoever asks, until the person goes on from there. */
export function lendFocus(): void {
  standIn = document.activeElement ?? undefined
  const keep = () => {
    standIn = undefined
  }
  for (const type of ['keydown', 'pointerdown'])
    window.addEventListener(type, keep, { once: true, capture: true })
}
